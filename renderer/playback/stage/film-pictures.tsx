import { useEffect, useRef } from 'react'
import { normalizeBlendMode, normalizeCompositeVideoTransform, videoAdjustPreviewCss } from '../../../common/video-look'
import type { FilmPicture } from '../engine/film'
import type { FilmPlayer } from '../engine/film-player'
import { useStagedClips } from './use-player'
import './film-layers.css'

const AHEAD_SECONDS = 3

/** Picture-in-picture videos: as wide as said, as high as they are. */
export const FilmPictures = ({ player, clips }: { player: FilmPlayer; clips: readonly FilmPicture[] }) =>
  useStagedClips(player, clips, AHEAD_SECONDS).map(({ clip, isShown }) => (
    <Picture key={clip.id} {...{ player, clip, isShown }} />
  ))

function Picture({ player, clip, isShown }: { player: FilmPlayer; clip: FilmPicture; isShown: boolean }) {
  const video = useRef<HTMLVideoElement>(null)
  const { id } = clip
  useEffect(() => (video.current ? player.showPicture(id, video.current) : undefined), [player, id])
  const { scale, x, y, rotation, opacity } = normalizeCompositeVideoTransform(clip.videoTransform)
  const { filter, overlays } = videoAdjustPreviewCss(clip.videoAdjust)
  return (
    <div
      className="film-picture"
      data-testid="mix-preview-composite-video-layer"
      data-composite-video-clip-id={id}
      style={{
        // It plays before it is seen, so that it moves from its first picture on.
        opacity: isShown ? opacity / 100 : 0,
        left: `${50 + x}%`,
        top: `${50 + y}%`,
        width: `${scale}%`,
        transform: `translate(-50%, -50%) rotate(${rotation}deg)`,
      }}
    >
      <video
        ref={video}
        data-testid="mix-preview-composite-video"
        muted
        playsInline
        poster={isShown ? clip.cover : undefined}
        style={{ filter: filter || undefined }}
      />
      {overlays.map(({ color, alpha, composite }) => (
        <i key={color} style={{ background: color, opacity: alpha, mixBlendMode: normalizeBlendMode(composite) }} />
      ))}
    </div>
  )
}
