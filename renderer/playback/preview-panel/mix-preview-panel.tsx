/*
 * Puts two players behind one viewport and one row of controls: the film player of the timeline
 * and a MediaPlayable for single materials. The playback mode decides which of them the controls,
 * the toggle requests and the view work on. Play state and status go to data attributes on the
 * root element. Pausing from outside, as when a music preview starts, stops both players whatever
 * the mode.
 */
import { type CSSProperties, type RefObject, useEffect, useRef, useState } from 'react'
import { ASPECT_PRESETS, DEFAULT_ASPECT_PRESET } from '../../../common/export-settings'
import { MUSIC_PREVIEW_START_EVENT, TIMELINE_PLAYBACK_START_EVENT } from '../../library/playback-events'
import { classNames } from '../../ui/kit/class-names'
import { useLatest } from '../../ui/use-latest'
import { MediaPlayable } from '../controls/media-playable'
import type { Playable } from '../controls/playable'
import { useFullscreen } from '../controls/use-fullscreen'
import { useHiddenPage } from '../controls/use-hidden-page'
import { usePlayable } from '../controls/use-playable'
import type { FilmPlayer } from '../engine/film-player'
import { usePlayerValue } from '../stage/use-player'
import { LibraryView } from './library-view'
import { PanelControls } from './panel-controls'
import type { MixPreviewPanelProps } from './panel-props'
import { TimelineView } from './timeline-view'
import { useTimelinePlayback } from './use-timeline-playback'
import './mix-preview-panel.css'

export type { MixPreviewPanelProps }

/** Materials tell no frame rate. */
const MATERIAL_FRAME_RATE = 25

const aspectRatioOf = (ratio: string): number => {
  // An id that is not among the presets falls back to 9:16, which gives 0.5625.
  const [across, down] = ASPECT_PRESETS.find(({ id }) => id === ratio)?.ratio ?? [9, 16]
  return across / down
}

/** Plays the timeline, or one material, and lets the user place texts, stickers and videos on the picture. */
export function MixPreviewPanel(props: MixPreviewPanelProps) {
  const { playbackMode = 'timeline', video: material, layoutFrame, floating = false } = props
  const isTimeline = playbackMode === 'timeline'
  const root = useRef<HTMLDivElement>(null)
  const timeline = useTimelinePlayback(props, isTimeline)
  const { player, film } = timeline
  // Made in the state's initialiser, so the same player stays through all renders; a bare new
  // would make another at each of them.
  const [library] = useState(() => new MediaPlayable())
  const playable = isTimeline ? player : library
  const { isFullscreen, toggleFullscreen } = useFullscreen(root)
  const [ownRatio, setOwnRatio] = useState<string>(DEFAULT_ASPECT_PRESET)
  // The caller's ratio wins; the panel's own choice counts only while none is given.
  const canvasRatio = props.canvasRatio ?? ownRatio
  const aspectRatio = aspectRatioOf(canvasRatio)

  // Behind a ref, so the listeners below can stay registered while always reaching the present
  // player.
  const pause = useLatest(() => {
    player.pause()
    library.pause()
  })
  useHiddenPage(root, () => pause.current())
  // Only the film needs this. On the way back to the timeline the library view is unmounted, which
  // releases and empties its video element.
  useEffect(() => {
    if (!isTimeline) player.pause()
  }, [player, isTimeline])
  useEffect(() => {
    const silence = () => pause.current()
    window.addEventListener(MUSIC_PREVIEW_START_EVENT, silence)
    return () => window.removeEventListener(MUSIC_PREVIEW_START_EVENT, silence)
  }, [pause])

  const toggle = () => {
    if (isTimeline) {
      timeline.toggle()
      return
    }
    // Sent only when playback is about to start, not on a pause, and before the toggle, so
    // listeners have acted by the time the material sounds.
    if (!library.isPlaying) window.dispatchEvent(new Event(TIMELINE_PLAYBACK_START_EVENT))
    library.toggle()
  }
  useToggleRequests(props.playbackToggleRequest, toggle)

  return (
    <section
      ref={root}
      className={classNames('mix-preview-panel', floating && 'mix-preview-panel--floating')}
      style={isFullscreen ? undefined : (layoutFrame as CSSProperties)}
      data-testid="mix-preview-panel"
      data-layout={floating ? 'floating' : 'docked'}
    >
      <StateAttributes {...{ root, playable, player, isTimeline }} />
      <div className="mix-preview-panel__viewport" data-testid="mix-preview-viewport">
        {isTimeline ? (
          <TimelineView {...{ player, film, aspectRatio }} {...props} />
        ) : (
          <LibraryView
            {...{ material, aspectRatio }}
            playable={library}
            seekRequest={props.seekRequest}
            onToggle={toggle}
            onCurrentTimeChange={props.onCurrentTimeChange}
          />
        )}
      </div>
      <PanelControls
        {...{ playable, canvasRatio, isFullscreen }}
        frameRate={isTimeline ? film.frameRate : MATERIAL_FRAME_RATE}
        hasContent={isTimeline ? film.duration > 0 : !!material?.file}
        onToggle={toggle}
        onSeek={isTimeline ? timeline.seek : undefined}
        onToggleFullscreen={toggleFullscreen}
        onCanvasRatioChange={(ratio) => {
          // Remembered even while the caller sets the ratio, so the panel goes on with the last
          // choice if that prop goes away.
          setOwnRatio(ratio)
          props.onCanvasRatioChange?.(ratio)
        }}
      />
    </section>
  )
}

/**
 * Turns a counter into single toggles. The value at mount is taken as already answered: a panel
 * mounted with 3 stays still until 4 comes. A jump from 3 to 5 toggles once, and a lower number
 * does nothing until the counter passes the highest one seen.
 */
function useToggleRequests(request = 0, toggle: () => void): void {
  const last = useRef(request)
  // The toggle is a new function at each render; through the ref it is the current one without
  // being a reason for the effect to run.
  const latest = useLatest(toggle)
  useEffect(() => {
    if (request <= last.current) return
    last.current = request
    latest.current()
  }, [request, latest])
}

interface StateProps {
  root: RefObject<HTMLElement | null>
  playable: Playable
  player: FilmPlayer
  isTimeline: boolean
}

/** Tells styles and tests what plays, without drawing the panel anew at each cut. */
function StateAttributes({ root, playable, player, isTimeline }: StateProps) {
  // These subscriptions live in a component that draws nothing, so their changes render this one
  // and not the views and controls beside it.
  const isPlaying = usePlayable(playable, (now) => now.isPlaying)
  const status = usePlayerValue(player, (now) => now.status)
  // An empty string when no segment is on show, so the attribute is still written.
  const activeClipId = usePlayerValue(player, ({ segment }) => segment?.id ?? '')
  useEffect(() => {
    if (!root.current) return
    // Written straight to the element. The panel's JSX names none of these attributes, so React
    // leaves them alone when it renders the section again.
    const { dataset } = root.current
    dataset.playing = String(isPlaying)
    dataset.decoderStatus = isTimeline ? status : 'library'
    dataset.activeTimelineClipId = activeClipId
  }, [root, isPlaying, status, activeClipId, isTimeline])
  return null
}
