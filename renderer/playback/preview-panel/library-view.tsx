/*
 * Shows one material fitted to the aspect ratio, or a hint while there is no file to play. The
 * inner component owns the video element and attaches it to the caller's playable, which then
 * plays, pauses and seeks it. In the other direction, the element's events report its time through
 * onCurrentTimeChange and stop it at the material's end time.
 */
import { Play } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useI18n } from '../../i18n/locale'
import { useLatest } from '../../ui/use-latest'
import type { MediaPlayable } from '../controls/media-playable'
import { usePlayable } from '../controls/use-playable'
import { failureReasonOf } from '../engine/media-failure'
import type { PreviewMaterial, PreviewSeekRequest } from '../preview-material'
import { PlaybackNotice } from '../stage/playback-notice'
import { useContentRect } from '../stage/use-content-rect'
import './library-view.css'

export interface LibraryViewProps {
  playable: MediaPlayable
  material?: PreviewMaterial | null
  aspectRatio: number
  seekRequest?: PreviewSeekRequest
  onToggle: () => void
  onCurrentTimeChange?: (seconds: number) => void
}

/** Plays one material in place of the timeline. */
export function LibraryView(props: LibraryViewProps) {
  const { material, aspectRatio } = props
  const { t } = useI18n()
  const stage = useRef<HTMLDivElement>(null)
  const rect = useContentRect(stage, aspectRatio)
  return (
    <div ref={stage} className="library-view" data-testid="mix-preview-library-stage">
      {material?.file ? (
        <div className="library-view__frame" style={rect}>
          <MaterialVideo {...props} material={material} />
        </div>
      ) : (
        <p className="library-view__hint">
          <Play className="i i-20 i-fill" />
          {t('previewPanel.libraryHint')}
        </p>
      )}
    </div>
  )
}

type VideoProps = LibraryViewProps & { material: PreviewMaterial }

function MaterialVideo({ playable, material, seekRequest, onToggle, onCurrentTimeChange }: VideoProps) {
  const video = useRef<HTMLVideoElement>(null)
  const { t } = useI18n()
  const { id, name, file, muted = false, playbackEndTime } = material
  // Read through a ref, so a new callback from the parent does not run the attaching effect again
  // and restart the material.
  const tell = useLatest(onCurrentTimeChange)
  const hasFailed = usePlayable(playable, (now) => now.hasFailed)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another material begins at its start
  useEffect(() => {
    const element = video.current
    if (!element) return
    element.src = file
    // Time goes back to 0 at once, before the new file has loaded, so the caller does not keep the
    // previous material's time.
    tell.current?.(0)
    const release = playable.attach(element)
    playable.play()
    return () => {
      // The playable lets go before the element is emptied. Removing src alone would not unload
      // the file; load() makes the element drop it.
      release()
      element.removeAttribute('src')
      element.load()
      tell.current?.(0)
    }
  }, [playable, id, file, tell])

  // Kept apart from the effect above, so that muting does not begin the material again.
  useEffect(() => {
    if (video.current) video.current.muted = muted
  }, [muted])

  // Outlives a change of material, so an answered request is not repeated on the next one. As it
  // starts at 0, a request with id 0 is passed over.
  const lastRequest = useRef(0)
  useEffect(() => {
    if (seekRequest?.mode !== 'library' || seekRequest.requestId === lastRequest.current) return
    lastRequest.current = seekRequest.requestId
    // Runs after the attaching effect, so a pausing request that comes along with a new material
    // stops what was just started.
    if (seekRequest.pause) playable.pause()
    const element = video.current
    const seek = () => playable.seek(seekRequest.seconds)
    // Without metadata the element has no length to seek in, so the seek waits for it.
    if (element?.readyState) seek()
    else element?.addEventListener('loadedmetadata', seek, { once: true })
  }, [playable, seekRequest])

  const follow = () => {
    const element = video.current
    if (!element) return
    // Time updates come only a few times a second and may overshoot: with an end at 4, an update
    // at 4.2 pauses and goes back to 4. That seek calls this function again, and the inequality
    // below keeps it from seeking forever.
    if (playbackEndTime !== undefined && element.currentTime >= playbackEndTime && !element.seeking) {
      element.pause()
      if (element.currentTime !== playbackEndTime) element.currentTime = playbackEndTime
    }
    tell.current?.(element.currentTime)
  }
  return (
    <>
      {/* biome-ignore lint/a11y/useMediaCaption: nobody has written any for the user's materials */}
      <video
        ref={video}
        data-testid="mix-preview-video"
        data-playback-mode="library"
        playsInline
        onClick={onToggle}
        onTimeUpdate={follow}
        onSeeked={follow}
        onLoadedMetadata={follow}
      />
      {hasFailed && (
        <PlaybackNotice
          text={t('playbackFailure.text', {
            clip: t('playbackFailure.named', { name }),
            reason: t(`playbackFailure.${(video.current && failureReasonOf(video.current)) ?? 'missing'}`),
          })}
          onRetry={() => playable.play()}
        />
      )}
    </>
  )
}
