// What is drawn of a drag while it lasts.
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import type { I18nKey } from '../../i18n/translate'
import type { Band } from './layout'
import type { Snap } from './snap'

export interface Ghost {
  clip: MixClip
  track: MixTrack
  start: number
}

/** What stands on the ruler beside the moved edge. */
export interface LiveTime {
  tick: number
  /** Of a trim: the new length, in ticks. */
  length?: number
  change: number
}

export interface Live {
  /** Drawn in the rows. */
  shown: MixProject
  /** The document after the drop; the very one of the press when the drop is refused. */
  result: MixProject
  ghosts: readonly Ghost[]
  /** Where the clip comes to lie: slots, neighbours and limits may hold it elsewhere than the pointer. */
  landing?: { clip: MixClip; trackId: string }
  /** The row under the pointer, when clips are to come to lie there. */
  targetId?: string
  reason?: I18nKey
  snap?: Snap
  time?: LiveTime
  /** How far a trimmed end can be pulled out again. */
  rest?: { clip: MixClip; trackId: string; start: number; end: number }
  band?: Band
  selection: readonly string[]
}
