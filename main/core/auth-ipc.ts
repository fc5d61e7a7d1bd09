import { objects } from '../../bridge/objects'
import { defaultError } from '../../common/errors'
import type { InviteState } from '../../common/records/account'
import { trimmed } from '../../common/values'
import { postJson, requestJson } from './backend-client'
import { handle } from './channels'
import {
  changeAccount,
  fetchAccountInfo,
  getSession,
  installWxCallbackIntercept,
  loginBySms,
  loginByUserId,
  loginByWxCallback,
  logout,
  normalizePhone,
  wxCallback,
} from './login'

const { auth } = objects

export function registerAuthIpc(): void {
  installWxCallbackIntercept()
  registerLogin()
  registerBinding()
  registerTeam()
}

function registerLogin(): void {
  handle(auth.getSession, async () => (await getSession()) ?? null)
  handle(auth.sendSms, async (_page, { scene, phone }) => {
    const body = { scene, phone: normalizePhone(phone) || undefined }
    return (await postJson('/api/auth/sms/send', body, { auth: scene !== 'login' })) || '验证码已发送'
  })
  handle(auth.login, (_page, { phone, code }) => loginBySms(phone, code))
  handle(auth.loginByUserId, (_page, { userId, secret }) => loginByUserId(userId, secret))
  handle(auth.getWxQrcodeUrl, async () => {
    const reply = await requestJson<{ qrUrl?: string } | null>('/api/auth/wx/qrcode', {}, { auth: false })
    const qrUrl = trimmed(reply?.qrUrl)
    if (!qrUrl) throw defaultError('获取微信二维码失败')
    return qrUrl
  })
  handle(auth.completeWxLogin, (_page, { code, state }) => loginByWxCallback(code, state))
  handle(auth.logout, async () => {
    await logout()
    return null
  })
}

function registerBinding(): void {
  handle(auth.wxBind, async (_page, { code, state }) => {
    await requestJson(wxCallback('/api/auth/wx/bind', code, state), { method: 'POST' })
    return null
  })
  const bind = (path: string) => (_page: unknown, request: { phone: string; code: string }) =>
    changeAccount(path, { phone: normalizePhone(request.phone), code: trimmed(request.code) }, ['phone'])
  handle(auth.bindPhone, bind('/api/user/bind-phone'))
  handle(auth.rebindPhone, bind('/api/user/rebind-phone'))
  handle(auth.verifyRebindOld, async (_page, code) => {
    await postJson('/api/user/rebind-phone/verify-old', { code: trimmed(code) })
    return null
  })
}

function registerTeam(): void {
  handle(auth.getUserInfo, fetchAccountInfo)
  handle(auth.updateOwner, (_page, change) =>
    changeAccount('/api/user/update', change, ['enterpriseName', 'nickname', 'avatar']),
  )
  handle(auth.updateSub, (_page, change) => postJson('/api/user/sub/update', change))
  handle(auth.deleteSub, (_page, id) => postJson('/api/user/sub/delete', { id: Number(id) }))
  handle(auth.getSubInviteQrUrl, async () => {
    const reply = await requestJson<{ qrUrl?: string; pollUuid?: string } | null>('/api/user/sub/invite-qrcode')
    const invitation = { qrUrl: trimmed(reply?.qrUrl), pollUuid: trimmed(reply?.pollUuid) }
    if (!invitation.qrUrl || !invitation.pollUuid) throw defaultError('获取邀请二维码失败')
    return invitation
  })
  handle(auth.pollSubInvite, (_page, pollUuid) =>
    requestJson<InviteState>(`/api/user/sub/invite-poll?${new URLSearchParams({ pollUuid: trimmed(pollUuid) })}`),
  )
  const leave = async (path: string, body: object) => {
    await postJson(path, body)
    await logout()
    return null
  }
  handle(auth.leaveAccount, () => leave('/api/user/leave', {}))
  handle(auth.cancelAccount, (_page, request) => {
    const code = trimmed(request?.code)
    return leave('/api/user/cancel-account', code ? { code } : {})
  })
}
