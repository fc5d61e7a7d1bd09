// How every command runs: it changes a working copy, and what stayed equal is taken over from the document before.
import { finiteOr } from '../../../common/numbers'
import type { MixClip, MixProject } from '../../../common/records/mix-project'
import { cloneProject } from './clone'
import { type ClipPlace, clipEnd, findClip, isClipLocked } from './lookup'
import { shareUnchanged } from './share-unchanged'

/** Changes the working copy; false refuses, and what was changed until then is thrown away. */
export type Change = (draft: MixProject) => boolean

/** The changed document, or the very same one when the change is refused or without effect. */
export function edit(project: MixProject, change: Change): MixProject {
  const draft = cloneProject(project)
  return change(draft) ? shareUnchanged(project, draft) : project
}

/** For commands whose callers take the very same document as a refusal: without effect, they answer an equal one. */
export function editAnew(project: MixProject, change: Change): MixProject {
  const draft = cloneProject(project)
  if (!change(draft)) return project
  const edited = shareUnchanged(project, draft)
  return edited === project ? { ...project } : edited
}

export const tickOf = (value: number): number => Math.max(0, Math.round(finiteOr(value, 0)))

export function coverClips(draft: MixProject, clips: readonly MixClip[]): void {
  for (const clip of clips) draft.duration = Math.max(draft.duration, clipEnd(clip))
}

export function findUnlockedClip(project: MixProject, clipId: string): ClipPlace | undefined {
  const place = findClip(project, clipId)
  return place && !isClipLocked(project, place) ? place : undefined
}

/** The longest a clip gets in its slot; one that was trimmed before keeps no older length. */
export function setPlacementLimit(clip: MixClip, length: number): void {
  clip.placementMaxDuration = length
  if (clip.trimmedDuration !== undefined) clip.trimmedDuration = length
}
