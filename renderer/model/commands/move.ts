// What one drag asks for, as the rules of the different tracks read it.
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { trackById } from '../document/lookup'

/**
 * The fields a gesture changes. A move sends the start alone, a trim the length and the source window, with the start
 * when the clip's head is trimmed.
 */
export type ClipTiming = Partial<Pick<MixClip, 'timelineStart' | 'timelineDuration' | 'sourceStart' | 'sourceDuration'>>

export interface Move {
  draft: MixProject
  source: MixTrack
  target: MixTrack
  /** The clip of the draft, and how it was before. */
  clip: MixClip
  before: Readonly<MixClip>
  patch: ClipTiming
  /** Time under the pointer. */
  pointer?: number
  isTrim: boolean
  isPlacement: boolean
}

export interface MoveRequest {
  clipId: string
  sourceTrackId: string
  targetTrackId: string
  patch: ClipTiming
  pointer?: number
}

/** Nothing when a track or the clip is missing, or when a time is no number. */
export function readMove(draft: MixProject, request: MoveRequest): Move | undefined {
  const source = trackById(draft, request.sourceTrackId)
  const target = trackById(draft, request.targetTrackId)
  const clip = source?.clips.find((candidate) => candidate.id === request.clipId)
  const times = Object.entries(request.patch).filter(([, ticks]) => ticks !== undefined)
  if (!source || !target || !clip || !times.every(([, ticks]) => Number.isFinite(ticks))) return undefined
  const patch: ClipTiming = Object.fromEntries(times.map(([field, ticks]) => [field, Math.round(ticks)]))
  return {
    draft,
    source,
    target,
    clip,
    before: { ...clip },
    patch,
    pointer: Number.isFinite(request.pointer) ? request.pointer : undefined,
    isTrim:
      patch.timelineDuration !== undefined || patch.sourceStart !== undefined || patch.sourceDuration !== undefined,
    isPlacement: patch.timelineStart !== undefined || source !== target,
  }
}

export const wantedStart = ({ patch, before }: Move): number => patch.timelineStart ?? before.timelineStart

/** What the clip is dropped on: the time under the pointer, else under its middle. */
export const dropTick = (move: Move): number => move.pointer ?? wantedStart(move) + move.before.timelineDuration / 2
