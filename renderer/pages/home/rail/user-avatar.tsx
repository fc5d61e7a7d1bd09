import './user-avatar.css'

export function UserAvatar({ name, image }: { name: string; image?: string }) {
  return (
    <span className="user-avatar" aria-hidden="true">
      {image ? <img src={image} alt="" /> : ([...name][0]?.toUpperCase() ?? '?')}
    </span>
  )
}
