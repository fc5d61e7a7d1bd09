import type { TeamMember } from '../../../common/records/account'
import { memberName, pickAvatarUrl } from './member'
import './member-avatar.css'

export function TeamMemberAvatar({ member }: { member: TeamMember }) {
  const image = pickAvatarUrl(member.avatar, member.wxAvatar)
  const name = memberName(member) || '成'
  return (
    <span className="member-avatar" aria-hidden="true">
      {image ? <img src={image} alt="" /> : [...name][0]?.toUpperCase()}
    </span>
  )
}
