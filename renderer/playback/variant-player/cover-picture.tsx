import type { CSSProperties } from 'react'
import { LATER_PICTURES_MS } from '../engine/media-failure'
import { useTries } from '../stage/use-tries'
import './cover-picture.css'

interface CoverPictureProps {
  url?: string
  /** One thumbnail, as the background of a box in the size of `variantCoverSprite`. */
  sprite?: CSSProperties
  testId?: string
}

/** Fills its box. */
export function CoverPicture({ url, sprite, testId }: CoverPictureProps) {
  if (url) return <CoverImage key={url} url={url} />
  if (!sprite) return null
  return (
    <span className="cover-picture cover-picture--sprite">
      <span style={sprite} data-testid={testId} />
    </span>
  )
}

/** A picture that can't be loaded leaves what lies below it. */
function CoverImage({ url }: { url: string }) {
  const { count, tryAgain } = useTries(LATER_PICTURES_MS)
  return (
    <img
      key={count}
      className="cover-picture"
      src={url}
      alt=""
      loading="lazy"
      decoding="async"
      draggable={false}
      onError={(event) => {
        event.currentTarget.hidden = true
        tryAgain(event)
      }}
    />
  )
}
