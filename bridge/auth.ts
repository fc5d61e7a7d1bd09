import type { AccountInfo, AuthSession, InviteState, SmsScene } from '../common/records/account'
import type { WxGrant } from '../common/wechat-login'
import { push, wrapped } from './member'

type PhoneCode = { phone: string; code: string }

export const auth = {
  getSession: wrapped<() => AuthSession | null>('auth:getSession'),
  sendSms: wrapped<(request: { scene: SmsScene; phone?: string }) => unknown>('auth:sendSms'),
  login: wrapped<(request: PhoneCode & { loginType?: 1 }) => AuthSession>('auth:login'),
  loginByUserId: wrapped<(request: { userId: number | string; secret: string }) => AuthSession>('auth:loginByUserId'),
  getWxQrcodeUrl: wrapped<() => string>('auth:getWxQrcodeUrl'),
  getSubInviteQrUrl: wrapped<() => { qrUrl: string; pollUuid: string }>('auth:getSubInviteQrUrl'),
  pollSubInvite: wrapped<(pollUuid: string) => InviteState>('auth:pollSubInvite'),
  completeWxLogin: wrapped<(grant: WxGrant) => AuthSession>('auth:completeWxLogin'),
  wxBind: wrapped<(grant: WxGrant) => null>('auth:wxBind'),
  onWxCallback: push<WxGrant>('auth:wx-callback'),
  bindPhone: wrapped<(request: PhoneCode) => unknown>('auth:bindPhone'),
  verifyRebindOld: wrapped<(code: string) => null>('auth:verifyRebindOld'),
  rebindPhone: wrapped<(request: PhoneCode) => unknown>('auth:rebindPhone'),
  leaveAccount: wrapped<() => null>('auth:leaveAccount'),
  cancelAccount: wrapped<(request?: { code?: string }) => null>('auth:cancelAccount'),
  logout: wrapped<() => null>('auth:logout'),
  getUserInfo: wrapped<() => AccountInfo>('auth:getUserInfo'),
  updateOwner: wrapped<(change: { nickname?: string; enterpriseName?: string }) => unknown>('auth:updateOwner'),
  updateSub: wrapped<(change: { id: number; nickname?: string; status?: 0 | 1 }) => unknown>('auth:updateSub'),
  deleteSub: wrapped<(id: number) => unknown>('auth:deleteSub'),
  onSessionInvalid: push('auth:session-invalid'),
}
