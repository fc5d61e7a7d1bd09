import type { TeamMember } from '../../../common/records/account'
import { pickAvatarUrl } from './member'
import './member-avatar.css'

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
