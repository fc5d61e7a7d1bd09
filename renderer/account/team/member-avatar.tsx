import type { TeamMember } from '../../../common/records/account'
import './member-avatar.css'

/** The first that is an address on the web. */
export const pickAvatarUrl = (avatar?: string, wxAvatar?: string): string | undefined =>
  [wxAvatar, avatar].map((address) => address?.trim() ?? '').find((address) => /^https?:\/\//.test(address))

export function TeamMemberAvatar({ member }: { member: TeamMember }) {
  const { nickname, wxNickname, avatar, wxAvatar } = member
  const image = pickAvatarUrl(avatar, wxAvatar)
  const name = nickname?.trim() || wxNickname?.trim() || '成'
  return (
    <span className="member-avatar" aria-hidden="true">
      {image ? <img src={image} alt="" /> : [...name][0]?.toUpperCase()}
    </span>
  )
}
