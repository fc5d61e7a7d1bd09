import { createHash, randomBytes } from 'node:crypto'
import type { AuthSession, SmsScene } from '../common/records/account'
import { badArgument, loggedOut, notNow } from './base/refusal'
import { everyone, type Family, members } from './base/routes'
import type { Service } from './base/service'
import type { State, User } from './base/state'
import { openEnterprise } from './team'
import { redeemWechat } from './wechat'

const SCENES: readonly SmsScene[] = ['login', 'bind', 'rebind_old', 'rebind_new', 'cancel']
const PHONE = /^1[3-9]\d{9}$/

const digest = (token: string) => createHash('sha256').update(token).digest('hex')

export function userOfToken({ users, logins }: State, token: string): User | undefined {
  if (!token) return undefined
  const tokenDigest = digest(token)
  const login = logins.find((entry) => entry.tokenDigest === tokenDigest)
  const user = login && users.get(login.userId)
  return user?.status === 1 ? user : undefined
}

export function phoneNumber(text: string): string {
  if (!PHONE.test(text)) throw badArgument('请输入正确的手机号')
  return text
}

export const portrait = ({ phone, nickname, wechat }: User) => ({
  phone,
  nickname,
  avatar: '',
  wxNickname: wechat?.nickname ?? '',
  wxAvatar: '',
  wechatBound: wechat !== undefined,
})

function logIn({ state }: Service, user: User): AuthSession {
  if (user.status !== 1) throw badArgument('账号已被禁用，请联系企业管理员')
  const token = randomBytes(32).toString('base64url')
  state.logins.add({ userId: user.id, tokenDigest: digest(token) })
  const enterprise = state.enterprises.get(user.enterpriseId)
  return {
    token,
    userId: user.id,
    enterpriseId: user.enterpriseId,
    enterpriseCode: enterprise?.code ?? '',
    enterpriseName: enterprise?.name ?? '',
    userType: user.userType,
    ...portrait(user),
  }
}

export const auth: Family = {
  'POST /api/auth/sms/send': everyone(({ service, input, user }) => {
    const scene = input.one('scene', SCENES)
    if (!scene) throw badArgument()
    if (scene !== 'login' && !user) throw loggedOut()
    const phone = phoneNumber(input.text('phone') || user?.phone || '')
    service.sms.send(scene, phone)
    return '验证码已发送'
  }),

  'POST /api/auth/login': everyone(({ service, input }) => {
    const phone = phoneNumber(input.text('phone'))
    service.sms.check('login', phone, input.text('code'))
    const known = service.state.users.find((user) => user.phone === phone)
    if (known?.userType === 2) throw notNow('子账号请使用微信扫码登录')
    return logIn(service, known ?? openEnterprise(service, { phone }))
  }),

  'POST /api/auth/login-by-user': everyone(({ service, input }) => {
    const user = service.state.users.get(input.number('userId') ?? 0)
    if (!user || input.text('secret') !== service.loginSecret) throw badArgument('用户不存在或不可登录')
    return logIn(service, user)
  }),

  'GET /api/auth/wx/callback': everyone(({ service, input }) => {
    const wechat = redeemWechat(service, input.text('code'))
    const [known] = service.state.users
      .where((user) => user.wechat?.id === wechat.id)
      .sort((a, b) => (b.wechat?.boundAt ?? 0) - (a.wechat?.boundAt ?? 0))
    return logIn(service, known ?? openEnterprise(service, { wechat }))
  }),

  'POST /api/auth/wx/bind': members(({ service, input, user }) => {
    service.state.users.update(user, { wechat: redeemWechat(service, input.text('code')) })
  }),

  'GET /api/auth/logout': everyone(({ service, token }) => {
    const { logins } = service.state
    logins.remove(logins.where((login) => login.tokenDigest === digest(token)))
  }),
}
