import type { MixClip, MixTrack } from '../../../../common/records/mix-project'
import type { TimelineSelectionCallbacks } from '../../../timeline/timeline-contract'
import { Store } from '../../../ui/store'
import type { InspectorTab, TextSubTab } from '../inspectors/inspector-tabs'
import { getApplyStyleToAll, setApplyStyleToAll } from './apply-to-all'

export type InspectorKind = 'text' | 'video' | 'music' | 'voice'
export type ReadMode = 'single' | 'batch'

/** What the right card edits. Clips are those of the moment of their selection; the project knows them as they are. */
export interface SelectionState {
  /** Nothing: the settings of the whole timeline are shown. */
  inspector?: InspectorKind
  clip?: MixClip
  trackId?: string
  /** All clips of a selection of several; else empty. */
  clips: readonly MixClip[]
  textTab: InspectorTab
  textSubTab: TextSubTab
  readMode: ReadMode
  /** A subtitle's look is that of all subtitles. */
  appliesToAll: boolean
}

const NONE: readonly MixClip[] = []

/** The clips that an inspector edits: all of a selection of several, else the one. */
export const selectedClips = ({ clip, clips }: Pick<SelectionState, 'clip' | 'clips'>): readonly MixClip[] =>
  clips.length > 0 ? clips : clip ? [clip] : NONE

export class Selection extends Store<SelectionState> {
  constructor() {
    super({ clips: NONE, textTab: 'text', textSubTab: 'basic', readMode: 'single', appliesToAll: getApplyStyleToAll() })
  }

  readonly callbacks: Required<TimelineSelectionCallbacks> = {
    onSelectTextClip: (clip, track) => {
      const { inspector, textTab, clips } = this.state
      if (clip && clip.id === this.state.clip?.id && inspector === 'text' && clips.length === 0) return
      // Who writes subtitles goes on from one to the next.
      const isWriting = inspector === 'text' && textTab === 'subtitle'
      if (clip) this.#open('text', clip, track, { textTab: isWriting ? textTab : 'text', readMode: 'single' })
      else this.#close('text')
    },
    onSelectTextClipBatch: (clips) => {
      const tabs = { textTab: 'text', textSubTab: 'basic', readMode: 'single' } as const
      if (clips[0]) this.#open('text', clips[0], undefined, { ...tabs, clips })
      else this.#leaveBatch('text')
    },
    onSelectVideoClip: (clip, track) => {
      if (clip) this.#open('video', clip, track)
      else this.#close('video')
    },
    onSelectVideoClipBatch: (clips) => {
      if (clips[0]) this.#open('video', clips[0], undefined, { clips })
      else this.#leaveBatch('video')
    },
    onSelectBgmClip: (clip, track) => {
      if (clip) this.#open('music', clip, track)
      else this.#close('music')
    },
    onSelectVoiceClip: (clip, track) => {
      if (clip) this.#open('voice', clip, track)
      else this.#close('voice')
    },
  }

  /** The voices for one text, asked for in its menu. */
  readClip = (clip: MixClip, track?: MixTrack): void =>
    this.#open('text', clip, track, { textTab: 'read', readMode: 'single' })

  /** The voices for the whole script. */
  readScript = (): void =>
    this.set({
      inspector: 'text',
      clip: undefined,
      trackId: undefined,
      clips: NONE,
      textTab: 'read',
      readMode: 'batch',
    })

  applyToAll(appliesToAll: boolean): void {
    setApplyStyleToAll(appliesToAll)
    this.set({ appliesToAll })
  }

  /** Several clips of different kinds have no inspector in common. */
  takeCount(count: number): void {
    if (count > 1 && this.state.clips.length === 0) this.set({ inspector: undefined })
  }

  clear(): void {
    this.set({ inspector: undefined, clip: undefined, trackId: undefined, clips: NONE })
  }

  #open(inspector: InspectorKind, clip: MixClip, track?: MixTrack, more: Partial<SelectionState> = {}): void {
    this.set({ inspector, clip, trackId: track?.id, clips: NONE, ...more })
  }

  /** A kind that is left closes its own inspector only: the next one may be open already. */
  #close(inspector: InspectorKind): void {
    if (this.state.inspector === inspector) this.clear()
  }

  #leaveBatch(inspector: InspectorKind): void {
    if (this.state.inspector === inspector && this.state.clips.length > 0) this.clear()
  }
}
