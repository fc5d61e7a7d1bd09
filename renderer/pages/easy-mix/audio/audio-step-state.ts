import type { AudioChoices } from './use-audio-choices'
import type { AuditionKind, AuditionPlayer } from './use-audition-player'

/** Asked about before it is done. */
export interface Removal {
  kind: AuditionKind
  name: string
  remove: () => void
}

/** What both sections share. */
export interface AudioStepState {
  player: AuditionPlayer
  /** The row last clicked or heard. */
  highlight: { kind: AuditionKind; id: string } | undefined
  setHighlight: (row: AudioStepState['highlight']) => void
  changes: AudioChoices
  importing: boolean
  askRemove: (removal: Removal) => void
}
