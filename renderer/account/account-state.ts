import type { AccountInfo, AuthSession } from '../../common/records/account'

export interface AccountNeeds {
  needsWechatBind: boolean
  needsPhoneBind: boolean
  needsEnterpriseName: boolean
}

export const currentMember = (account: AccountInfo | null) =>
  account?.members.find(({ userId }) => userId === account.currentUserId)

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

export function sessionWithAccount(session: AuthSession, account: AccountInfo): AuthSession {
  const member = currentMember(account)
  return {
    ...session,
    userId: account.currentUserId,
    userType: account.currentUserType === 2 ? 2 : 1,
    enterpriseId: account.enterpriseId,
    enterpriseCode: account.enterpriseCode,
    enterpriseName: account.enterpriseName,
    phone: member?.phone ?? session.phone,
    nickname: member?.nickname ?? session.nickname,
    avatar: member?.avatar ?? session.avatar,
    wxNickname: member?.wxNickname ?? session.wxNickname,
    wxAvatar: member?.wxAvatar ?? session.wxAvatar,
    wechatBound: member?.wechatBound ?? session.wechatBound,
  }
}
