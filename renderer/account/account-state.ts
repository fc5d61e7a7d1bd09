import type { AccountInfo, AuthSession } from '../../common/records/account'
import { currentMember } from '../../common/session-account'

export interface AccountNeeds {
  needsWechatBind: boolean
  needsPhoneBind: boolean
  needsEnterpriseName: boolean
}

/** The one step that an owner still has to take, if any. */
export function accountNeeds(session: AuthSession | null, account: AccountInfo | null): AccountNeeds {
  const owner = Boolean(session?.token) && account?.currentUserType === 1
  const member = currentMember(account)
  const wechatBound = member?.wechatBound ?? session?.wechatBound ?? false
  const phoneBound = Boolean(member?.phone?.trim())
  return {
    needsWechatBind: owner && !wechatBound,
    needsPhoneBind: owner && wechatBound && !phoneBound,
    needsEnterpriseName: owner && wechatBound && phoneBound && !account.enterpriseName?.trim(),
  }
}

/** What is known of an account whose user information could not be had. */
export const accountFromSession = (session: AuthSession): AccountInfo => ({
  members: [
    {
      userId: session.userId,
      userType: session.userType,
      status: 1,
      phone: session.phone,
      nickname: session.nickname,
      avatar: session.avatar,
      wxNickname: session.wxNickname,
      wxAvatar: session.wxAvatar,
      wechatBound: session.wechatBound,
    },
  ],
  currentUserId: session.userId,
  currentUserType: session.userType,
  enterpriseId: session.enterpriseId,
  enterpriseCode: session.enterpriseCode,
  enterpriseName: session.enterpriseName,
})
