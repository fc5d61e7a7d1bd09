import type { AccountInfo, AuthSession } from '../../../common/records/account'

interface Account {
  session: AuthSession | null
  account: AccountInfo | null
}

const firstText = (...names: (string | undefined)[]) => names.map((name) => name?.trim()).find(Boolean)
const isWebAddress = (address?: string) => /^https?:\/\//.test(address?.trim() ?? '')

const currentMember = ({ account }: Account) => account?.members.find(({ userId }) => userId === account.currentUserId)

export const enterpriseNameOf = ({ session, account }: Account): string | undefined =>
  firstText(account?.enterpriseName, session?.enterpriseName)

export function userNameOf({ session, account }: Account): string | undefined {
  const member = currentMember({ session, account })
  return firstText(member?.nickname, session?.nickname, member?.wxNickname, session?.wxNickname)
}

export function avatarOf({ session, account }: Account): string | undefined {
  const { avatar, wxAvatar } = currentMember({ session, account }) ?? session ?? {}
  return [wxAvatar, avatar].find(isWebAddress)?.trim()
}
