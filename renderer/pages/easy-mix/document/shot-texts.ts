import type { TaskShot } from '../../../../common/records/remix'

const filled = (texts: readonly string[]): string[] => texts.map((text) => text.trim()).filter(Boolean)

type ShotTexts = Pick<TaskShot, 'scriptText' | 'rewriteTexts'>

/** What a voice can read for a shot: its lines, or what was heard in the source video. */
export function shotVoiceTexts({ scriptText, rewriteTexts }: Partial<ShotTexts>): string[] {
  const lines = filled(rewriteTexts ?? [])
  return lines.length ? lines : filled([scriptText ?? ''])
}

/** More than one line, or another text than the source video's. */
export function isShotRewritten({ scriptText, rewriteTexts }: ShotTexts): boolean {
  const lines = filled(rewriteTexts)
  return lines.length > 1 || (lines.length === 1 && lines[0] !== scriptText.trim())
}

export const originalScriptLines = ({ scriptText, rewriteTexts }: ShotTexts): string[] => [
  scriptText.trim() || (rewriteTexts[0]?.trim() ?? ''),
]

/** Times of the source video, at least 0.05. */
export const shotSeconds = ({ startMs, endMs }: Pick<TaskShot, 'startMs' | 'endMs'>): number =>
  Math.max(0.05, (endMs - startMs) / 1000)
