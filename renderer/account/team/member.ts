import type { TeamMember } from '../../../common/records/account'

export const memberNickname = (member: TeamMember): string => member.nickname?.trim() ?? ''

/** Tells him from the others, also while nobody has given him a nickname. */
export const memberName = (member: TeamMember): string => memberNickname(member) || member.wxNickname?.trim() || ''

/** The first that is an address on the web. */
export const pickAvatarUrl = (avatar?: string, wxAvatar?: string): string | undefined =>
  [wxAvatar, avatar].map((address) => address?.trim() ?? '').find((address) => /^https?:\/\//.test(address))
