import type { MixClip, MixProject } from '../../../common/records/mix-project'
import { trackById } from '../document/lookup'
import { dropOrphanEditCopies } from '../edit-track/follow-clip'
import { lockedTracks } from './locks'

/** What a text says as long as nobody has written into it, without its spaces. */
export const PLACEHOLDER_TEXTS: readonly string[] = [
  '默认文案',
  '默认文本',
  'Defaulttext',
  '默认字幕',
  '请在此处输入文字',
  '双击输入文字',
  '双击输入文本',
  '输入文字',
  '新建文本',
  '文本',
]

export function isPlaceholderTextClip({ kind, name }: Pick<MixClip, 'kind' | 'name'>): boolean {
  const text = name.replace(/\s/g, '')
  return kind === 'text' && (!text || PLACEHOLDER_TEXTS.includes(text))
}

/** Changes the working copy and answers how many texts went. */
export function removePlaceholderTextClips(draft: MixProject): number {
  const locked = lockedTracks(draft)
  const removed = new Set<string>()
  for (const track of draft.tracks) {
    if ((track.kind !== 'text' && track.kind !== 'edit') || locked.has(track)) continue
    const untouched = track.clips.filter((clip) => {
      const home = trackById(draft, clip.editSourceTrackId)
      return isPlaceholderTextClip(clip) && !(home && locked.has(home))
    })
    for (const clip of untouched) removed.add(clip.id)
  }
  if (removed.size === 0) return 0
  for (const track of draft.tracks) track.clips = track.clips.filter((clip) => !removed.has(clip.id))
  dropOrphanEditCopies(draft, removed, new Set())
  return removed.size
}
