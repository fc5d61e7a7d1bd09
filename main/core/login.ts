// The roads into and out of the login session.

import { objects } from '../../bridge/objects'
import { defaultError } from '../../common/errors'
import type { AccountInfo, AuthSession } from '../../common/records/account'
import { sessionWithAccount } from '../../common/session-account'
import { trimmed } from '../../common/values'
import { parseWxCallbackUrl, WX_CALLBACK_PATH, WX_LOGIN_PARTITION } from '../../common/wechat-login'
import { postJson, requestJson } from './backend-client'
import { broadcast } from './channels'
import { desktop } from './desktop'
import {
  clearSession,
  clearWxLoginPartition,
  currentSession,
  currentToken,
  persistSession,
  readSavedSession,
  setSession,
} from './session'

/** The digits alone, without the country's 86. */
export function normalizePhone(raw: unknown): string {
  const digits = String(raw ?? '').replace(/\D/g, '')
  return digits.length === 13 && digits.startsWith('86') ? digits.slice(2) : digits
}

export async function fetchAccountInfo(): Promise<AccountInfo> {
  const info = await requestJson<AccountInfo>('/api/user/info')
  // Services may send null for a list without entries.
  return { ...info, members: info.members ?? [] }
}

let loading: Promise<AuthSession | undefined> | undefined

/** Restores the saved session and refreshes it from the backend; callers meanwhile share one load. */
export function loadSessionFromDisk(): Promise<AuthSession | undefined> {
  loading ??= restore().finally(() => {
    loading = undefined
  })
  return loading
}

export const getSession = async (): Promise<AuthSession | undefined> => {
  if (loading || !currentToken()) await loadSessionFromDisk()
  return currentToken() ? currentSession() : undefined
}

async function restore(): Promise<AuthSession | undefined> {
  const saved = await readSavedSession()
  if (saved && !currentToken()) setSession(saved)
  const token = currentToken()
  if (!token) return undefined
  try {
    const info = await fetchAccountInfo()
    const session = currentSession()
    // The user may have logged in or out while the backend was answering.
    if (session && currentToken() === token) {
      setSession(sessionWithAccount(session, info))
      await persistSession()
    }
  } catch {
    // Offline: the saved session stays. A refused token has ended it already.
  }
  return currentToken() ? currentSession() : undefined
}

export async function loginBySms(phone: unknown, code: unknown): Promise<AuthSession> {
  await clearSession()
  return enter({ loginType: 1, phone: normalizePhone(phone), code: trimmed(code) }, '/api/auth/login')
}

export async function loginByUserId(rawId: unknown, rawSecret: unknown): Promise<AuthSession> {
  const userId = Number(rawId)
  const secret = trimmed(rawSecret)
  if (!(Number.isFinite(userId) && userId > 0 && secret)) throw defaultError('用户不存在或不可登录')
  await clearSession()
  return enter({ userId, secret }, '/api/auth/login-by-user')
}

const enter = async (body: object, path: string) => begin(await postJson<AuthSession>(path, body, { auth: false }))

let exchanges: Promise<unknown> = Promise.resolve()

/** One exchange after the other: a code serves once, and the last one must win. */
export function loginByWxCallback(code: unknown, state: unknown): Promise<AuthSession> {
  const exchange = exchanges.then(async () =>
    begin(
      await requestJson<AuthSession>(wxCallback(WX_CALLBACK_PATH, code, state), {}, { auth: false, onlyAsks: false }),
    ),
  )
  exchanges = exchange.catch(() => undefined)
  return exchange
}

export const wxCallback = (path: string, code: unknown, state: unknown) =>
  `${path}?${new URLSearchParams({ code: trimmed(code), state: trimmed(state) })}`

async function begin(reply: AuthSession | null): Promise<AuthSession> {
  if (!reply?.token) throw defaultError('登录失败，请稍后再试')
  const session = fromLogin(reply)
  setSession(session)
  await persistSession()
  return session
}

const fromLogin = (reply: AuthSession): AuthSession => ({
  token: reply.token,
  userId: reply.userId,
  enterpriseId: reply.enterpriseId,
  enterpriseCode: reply.enterpriseCode,
  userType: reply.userType === 2 ? 2 : 1,
  phone: reply.phone,
  nickname: reply.nickname,
  avatar: reply.avatar,
  wxNickname: reply.wxNickname,
  wxAvatar: reply.wxAvatar,
  wechatBound: reply.wechatBound,
  enterpriseName: reply.enterpriseName,
})

/** Changes the user's own account. The session takes over what the reply says of these fields, the rest stays. */
export async function changeAccount(
  path: string,
  change: object,
  fields: readonly (keyof AuthSession)[],
): Promise<unknown> {
  const token = currentToken()
  const reply = await postJson(path, change)
  const session = currentSession()
  // Somebody else may have logged in while the backend was answering.
  if (!session || currentToken() !== token) return reply
  const values = (reply ?? {}) as Partial<AuthSession>
  setSession({ ...session, ...Object.fromEntries(fields.map((field) => [field, values[field] ?? session[field]])) })
  await persistSession()
  return reply
}

export async function logout(): Promise<void> {
  const token = currentToken()
  if (token) await requestJson('/api/auth/logout').catch(() => undefined)
  if (currentToken() && currentToken() !== token) return
  await clearSession()
  await clearWxLoginPartition()
}

/** Catches the provider's way back, so that the web view never spends the code; the pages go on with it. */
export function installWxCallbackIntercept(): void {
  desktop().webViews.intercept(WX_LOGIN_PARTITION, (url) => {
    const grant = parseWxCallbackUrl(url.href)
    if (grant) broadcast(objects.auth.onWxCallback, grant)
    return grant !== undefined
  })
}
