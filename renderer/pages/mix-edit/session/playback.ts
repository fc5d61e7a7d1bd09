import { TIMELINE_PLAYBACK_START_EVENT } from '../../../library/playback-events'
import type { PreviewMaterial, PreviewSeekRequest } from '../../../playback/preview-material'
import {
  PLAYHEAD_SYNC_INTERVAL_MS,
  type PlayheadReport,
  SEEK_ECHO_GUARD_MS,
  shouldSyncPlayhead,
} from '../../../timeline/playhead-sync'
import { Store } from '../../../ui/store'
import type { TimelineOrders } from './timeline-orders'

export interface PlaybackState {
  /** The preview shows the timeline, or a single material. */
  mode: 'timeline' | 'library'
  material?: PreviewMaterial
  /** Seconds of the material. */
  materialTime: number
  /** Seconds of the timeline. */
  playhead: number
  seekRequest?: PreviewSeekRequest
  /** Each rise starts or stops the preview. */
  toggles: number
}

const PLAYHEAD_TOLERANCE_SECONDS = 0.01

const keyOf = ({ id, sourceClipId, file, initialTime, playbackEndTime }: PreviewMaterial): string =>
  [id, sourceClipId, file, initialTime, playbackEndTime].join('\n')

/** Where the film stands, between the preview that plays it and the timeline that shows it. */
export class Playback extends Store<PlaybackState> {
  readonly #orders: TimelineOrders
  /** Moves the drawn playhead without drawing the timeline. */
  #sink?: (seconds: number) => void
  #touchedAt = Number.NEGATIVE_INFINITY
  #reported: PlayheadReport = { at: Number.NEGATIVE_INFINITY, seconds: 0 }
  #followed: PlayheadReport = { at: Number.NEGATIVE_INFINITY, seconds: 0 }
  #materialKey = ''
  #seeks = 0

  constructor(orders: TimelineOrders) {
    super({ mode: 'timeline', materialTime: 0, playhead: 0, toggles: 0 })
    this.#orders = orders
  }

  /** Another project: it begins at its start. */
  begin(): void {
    this.#touchedAt = Number.NEGATIVE_INFINITY
    this.#reported = this.#followed = { at: Number.NEGATIVE_INFINITY, seconds: 0 }
    this.set({ mode: 'timeline', playhead: 0, seekRequest: undefined })
  }

  registerSink = (sink?: (seconds: number) => void): void => {
    this.#sink = sink
  }

  /** The preview tells its time with every picture. */
  reportTime = (seconds: number, forced = false): void => {
    const at = performance.now()
    if (at - this.#touchedAt < SEEK_ECHO_GUARD_MS) return
    this.#sink?.(seconds)
    this.#reported = { at, seconds }
    if (!shouldSyncPlayhead(this.#followed, seconds, at, forced)) return
    this.#followed = this.#reported
    this.set({ playhead: seconds })
    this.#orders.movePlayhead(seconds)
  }

  reportMaterialTime = (materialTime: number): void => this.set({ materialTime })

  /** The timeline's own playhead. While the preview plays it is a little late, and must not pull the film back. */
  takePlayhead(seconds: number): void {
    const isPlaying = performance.now() - this.#reported.at < PLAYHEAD_SYNC_INTERVAL_MS
    if (isPlaying && seconds < this.#reported.seconds - PLAYHEAD_TOLERANCE_SECONDS) return
    this.set({ playhead: seconds })
  }

  /** Asked by the timeline, which stands there already. */
  seek = (sourceSeconds: number, pause = false, timelineSeconds?: number): void => {
    this.#touchedAt = performance.now()
    this.set({
      mode: 'timeline',
      seekRequest: { requestId: ++this.#seeks, seconds: sourceSeconds, pause, mode: 'timeline' },
      ...(timelineSeconds !== undefined && { playhead: timelineSeconds }),
    })
  }

  /** Asked by anything else: timeline and preview go there. */
  goTo = (seconds: number, pause = true, shotId?: string): void => {
    this.#orders.movePlayhead(seconds, true, shotId)
    this.seek(seconds, pause, seconds)
  }

  toggle = (): void => {
    this.#touchedAt = Number.NEGATIVE_INFINITY
    this.set({ mode: 'timeline', toggles: this.state.toggles + 1 })
    window.dispatchEvent(new Event(TIMELINE_PLAYBACK_START_EVENT))
  }

  /** The user took hold of the timeline. */
  touch = (): void => {
    this.#touchedAt = performance.now()
    this.pauseAtPlayhead()
  }

  pauseAtPlayhead = (): void => {
    const seconds = this.state.playhead
    this.set({
      mode: 'timeline',
      seekRequest: { requestId: ++this.#seeks, seconds, pause: true, mode: 'timeline' },
    })
  }

  showTimeline = (): void => this.set({ mode: 'timeline' })

  /** A material in place of the timeline; the one that is shown already does not begin anew. */
  showMaterial = (material?: PreviewMaterial | null): void => {
    const key = material ? keyOf(material) : this.#materialKey
    const isNew = key !== this.#materialKey
    this.#materialKey = key
    this.set({
      mode: material ? 'library' : 'timeline',
      material: material ?? undefined,
      ...(isNew && { materialTime: 0, seekRequest: this.#firstSeek(material?.initialTime) }),
    })
  }

  #firstSeek(seconds?: number): PreviewSeekRequest | undefined {
    return seconds === undefined ? undefined : { requestId: ++this.#seeks, seconds, mode: 'library' }
  }
}
