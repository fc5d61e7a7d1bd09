/*
 * Shows one frame of a video: a ready picture where there is one, otherwise a video element that
 * is moved to the wanted time and never played. Once the metadata is there, an effect seeks and
 * tells the length and the aspect ratio. After a failure the count from the retry hook grows, and
 * as the element's key it brings a new video element. The words for a missing picture wait until
 * the quick tries are used up and go when metadata arrives.
 */
import { type SyntheticEvent, useEffect, useRef, useState } from 'react'
import { clamp } from '../../../common/numbers'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import { useLatest } from '../../ui/use-latest'
import { LATER_PICTURES_MS, RETRY_DELAYS_MS } from '../engine/media-failure'
import { INTO_PICTURE_SECONDS } from '../engine/timed-media'
import { useTries } from '../stage/use-tries'
import './video-frame-still.css'

/** The very last picture of a file often can't be shown. */
const END_MARGIN_SECONDS = 0.04
const SEEK_TOLERANCE_SECONDS = 0.03

export interface VideoFrameStillProps {
  videoUrl?: string
  /** A picture of the frame, where there is one. */
  stillUrl?: string
  timeMs: number
  /** Width divided by height. */
  aspectRatio?: number
  className?: string
  /**
   * `durationSec` is 0 where no length is known: for a picture, and for a video whose duration is
   * not finite.
   */
  onMetadata?: (metadata: { durationSec: number; aspectRatio: number }) => void
}

/** One frame of a video, filling its box. */
export function VideoFrameStill({ aspectRatio = 0, className, ...frame }: VideoFrameStillProps) {
  const { t } = useI18n()
  const { count, tryAgain } = useTries(LATER_PICTURES_MS)
  const [isMissing, setMissing] = useState(false)
  const fail = (event: SyntheticEvent) => {
    // With n quick delays, failure n + 1 is the first to show the words. Tries go on after that,
    // at the slower pace.
    setMissing(count >= RETRY_DELAYS_MS.length)
    tryAgain(event)
  }
  return (
    <div
      className={classNames('video-frame-still', className)}
      style={{ aspectRatio: aspectRatio > 0 ? aspectRatio : 16 / 9 }}
    >
      {frame.stillUrl ? (
        <StillImage {...frame} />
      ) : (
        <>
          {frame.videoUrl && (
            <StillVideo key={count} {...frame} hidden={isMissing} onError={fail} onFound={() => setMissing(false)} />
          )}
          {(isMissing || !frame.videoUrl) && <span className="video-frame-still__none">{t('frameStill.none')}</span>}
        </>
      )}
    </div>
  )
}

type Frame = Omit<VideoFrameStillProps, 'aspectRatio' | 'className'>

const StillImage = ({ stillUrl, onMetadata }: Frame) => (
  <img
    src={stillUrl}
    alt=""
    draggable={false}
    onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
      if (naturalWidth && naturalHeight) onMetadata?.({ durationSec: 0, aspectRatio: naturalWidth / naturalHeight })
    }}
  />
)

interface StillVideoProps extends Frame {
  /**
   * The element stays mounted while hidden, since it has to load and report success for the words
   * to go.
   */
  hidden: boolean
  onError: (event: SyntheticEvent) => void
  onFound: () => void
}

function StillVideo({ videoUrl, timeMs, onMetadata, hidden, onError, onFound }: StillVideoProps) {
  const video = useRef<HTMLVideoElement>(null)
  // Through the ref, a new callback from the parent does not run the effect again.
  const tell = useLatest(onMetadata)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another film has metadata of its own
  useEffect(() => {
    const element = video.current
    if (!element) return
    const show = () => {
      const length = Number.isFinite(element.duration) ? element.duration : 0
      // A 5 s video is held at 4.96, and one shorter than the margin at 0. Without a known length
      // there is no upper limit.
      const last = length > 0 ? Math.max(0, length - END_MARGIN_SECONDS) : Number.POSITIVE_INFINITY
      const seconds = clamp(timeMs / 1000 + INTO_PICTURE_SECONDS, 0, last)
      if (Math.abs(element.currentTime - seconds) > SEEK_TOLERANCE_SECONDS) element.currentTime = seconds
      const { videoWidth, videoHeight } = element
      if (videoWidth && videoHeight) tell.current?.({ durationSec: length, aspectRatio: videoWidth / videoHeight })
    }
    // When only the time changes, the metadata is already there and its event won't come again.
    // The listener is still needed for a file that is yet to load.
    if (element.readyState >= HTMLMediaElement.HAVE_METADATA) show()
    element.addEventListener('loadedmetadata', show)
    return () => element.removeEventListener('loadedmetadata', show)
  }, [videoUrl, timeMs, tell])

  return (
    <video
      ref={video}
      src={videoUrl}
      muted
      playsInline
      preload="metadata"
      draggable={false}
      hidden={hidden}
      onError={onError}
      onLoadedMetadata={onFound}
    />
  )
}
