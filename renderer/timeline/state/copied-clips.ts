import type { CopiedClip } from '../../model/commands/paste'

export type CopyKind = 'video' | 'music' | 'voice' | 'text' | 'sticker'

/** One clipboard for each kind of clip: what was copied of one kind stays while another is copied. */
export interface CopiedClips {
  /** What a paste without a place of its own takes. */
  last: CopyKind
  byKind: Partial<Record<CopyKind, readonly CopiedClip[]>>
}
