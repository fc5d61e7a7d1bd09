import type { CSSProperties } from 'react'
import './cover-picture.css'

interface CoverPictureProps {
  url?: string
  /** One thumbnail, as the background of a box in the size of `variantCoverSprite`. */
  sprite?: CSSProperties
  testId?: string
}

/** Fills its box. A picture that can't be loaded leaves what lies below it. */
export function CoverPicture({ url, sprite, testId }: CoverPictureProps) {
  if (url)
    return (
      <img
        key={url}
        className="cover-picture"
        src={url}
        alt=""
        loading="lazy"
        decoding="async"
        draggable={false}
        onError={(event) => {
          event.currentTarget.hidden = true
        }}
      />
    )
  if (!sprite) return null
  return (
    <span className="cover-picture cover-picture--sprite">
      <span style={sprite} data-testid={testId} />
    </span>
  )
}
