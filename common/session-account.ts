/*
 * Brings a login up to date with a newer account record, taking personal details from the member
 * entry of the current user and keeping the old ones where that entry has none.
 */
import type { AccountInfo, AuthSession } from './records/account'

export const currentMember = (account: AccountInfo | null) =>
  account?.members?.find(({ userId }) => userId === account.currentUserId)

/** The login with what the backend last said of its user. */
export function sessionWithAccount(session: AuthSession, account: AccountInfo): AuthSession {
  // Undefined when no member matches. The `??` fallbacks below replace just null and undefined, so
  // an empty string or `false` from the member overwrites the session's value.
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
