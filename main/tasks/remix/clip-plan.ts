import { twoDigits } from '../../../common/numbers'
import type { OriginalClipsRequest } from '../../../common/records/remix'

const SHORTEST_SEC = 0.1
const TITLE_CHARS = 40

export interface PlannedClip {
  fileName: string
  sort: number
  startSec: number
  lengthSec: number
}

const milliseconds = (seconds: number) => Number(seconds.toFixed(3))

/** A title as the beginning of file names. */
function baseNameOf(title: unknown): string {
  const safe = String(title ?? '')
    .replace(/\s+/g, ' ')
    // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what must go
    .replace(/[\\/:*?"<>|\u0000-\u001f\u007f]/g, '')
    .trim()
  return [...safe].slice(0, TITLE_CHARS).join('').trim() || '原视频'
}

/** One clip for each shot, within the video's length; what is too short to be one is left out. */
export function planClips({ clips, title }: OriginalClipsRequest, durationSec: number): PlannedClip[] {
  const base = baseNameOf(title)
  const seen = new Set<string>()
  const taken = new Map<string, number>()
  return clips.flatMap(({ shotId, sort: wantedSort, startMs, endMs }, index) => {
    if (seen.has(shotId)) return []
    seen.add(shotId)
    const startSec = milliseconds(Math.max(0, startMs) / 1000)
    const lengthSec = milliseconds(Math.min(endMs / 1000, durationSec) - startSec)
    if (!(lengthSec >= SHORTEST_SEC)) return []
    const sort = wantedSort > 0 ? wantedSort : index + 1
    const stem = `${base}-分镜${twoDigits(sort)}`
    const repeat = (taken.get(stem) ?? 0) + 1
    taken.set(stem, repeat)
    return [{ fileName: `${stem}${repeat > 1 ? `-${repeat}` : ''}.mp4`, sort, startSec, lengthSec }]
  })
}
