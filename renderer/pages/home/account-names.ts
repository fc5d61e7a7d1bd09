import type { AccountInfo, AuthSession } from '../../../common/records/account'
import { currentMember } from '../../../common/session-account'
import { pickAvatarUrl } from '../../account/team/member'

interface Account {
  session: AuthSession | null
  account: AccountInfo | null
}

const firstText = (...names: (string | undefined)[]) => names.map((name) => name?.trim()).find(Boolean)

export const enterpriseNameOf = ({ session, account }: Account): string | undefined =>
  firstText(account?.enterpriseName, session?.enterpriseName)

export function userNameOf({ session, account }: Account): string | undefined {
  const member = currentMember(account)
  return firstText(member?.nickname, session?.nickname, member?.wxNickname, session?.wxNickname)
}

export function avatarOf({ session, account }: Account): string | undefined {
  const { avatar, wxAvatar } = currentMember(account) ?? session ?? {}
  return pickAvatarUrl(avatar, wxAvatar)
}
