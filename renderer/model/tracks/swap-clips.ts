import type { MixProject, MixTrack } from '../../../common/records/mix-project'
import { clipEnd, compareClips } from '../document/lookup'

/**
 * A music clip dropped onto another one of its track changes places with it, and the clips between them close up.
 * Changes the working copy; nothing when there is no other clip under the tick.
 */
export function swapClipAtDrop(
  project: MixProject,
  track: MixTrack,
  clipId: string,
  tick: number,
): MixProject | undefined {
  const clips = [...track.clips].sort(compareClips)
  const from = clips.findIndex((clip) => clip.id === clipId)
  const to = clips.findIndex((clip) => clip.id !== clipId && clip.timelineStart <= tick && tick < clipEnd(clip))
  const [dragged, covered] = [clips[from], clips[to]]
  if (!dragged || !covered) return undefined
  let cursor = Math.min(dragged.timelineStart, covered.timelineStart)
  clips[from] = covered
  clips[to] = dragged
  for (const clip of clips.slice(Math.min(from, to), Math.max(from, to) + 1)) {
    clip.timelineStart = cursor
    cursor = clipEnd(clip)
  }
  track.clips = clips.sort(compareClips)
  return project
}
