import type { AccountInfo, AuthSession } from '../../../common/records/account'
import { pickAvatarUrl } from '../../account/team/member'

interface Account {
  session: AuthSession | null
  account: AccountInfo | null
}

const firstText = (...names: (string | undefined)[]) => names.map((name) => name?.trim()).find(Boolean)

const currentMember = ({ account }: Account) => account?.members.find(({ userId }) => userId === account.currentUserId)

export const enterpriseNameOf = ({ session, account }: Account): string | undefined =>
  firstText(account?.enterpriseName, session?.enterpriseName)

export function userNameOf({ session, account }: Account): string | undefined {
  const member = currentMember({ session, account })
  return firstText(member?.nickname, session?.nickname, member?.wxNickname, session?.wxNickname)
}

export function avatarOf({ session, account }: Account): string | undefined {
  const { avatar, wxAvatar } = currentMember({ session, account }) ?? session ?? {}
  return pickAvatarUrl(avatar, wxAvatar)
}
