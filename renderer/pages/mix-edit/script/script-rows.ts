// The task's script as the script tab lists it: a row for each shot, edited line by line.
import { twoDigits } from '../../../../common/numbers'
import type { FileRecord, TaskShot } from '../../../../common/records/remix'
import type { Translate } from '../../../i18n/locale'
import { toShotMs } from '../../../model/new-project/shots'

type AnyShot = Partial<TaskShot>

export interface ScriptRow {
  /** Also that of the slot which was made from the shot. */
  id: string
  title: string
  /** At least one, which may be empty. */
  lines: readonly string[]
  durationMs: number
  videoName: string
  videoUrl: string
  /** The video's pictures, for moving through it. */
  spriteUrl?: string
  indexJson?: string
  sourceStartMs?: number
  sourceEndMs?: number
  noSourceVideo: boolean
}

const EMPTY_LINES: readonly string[] = ['']

const isFilled = (line: string): boolean => line.trim() !== ''

export function normalizeScriptLines(lines: readonly string[]): readonly string[] {
  const filled = lines.map((line) => line.trim()).filter(isFilled)
  return filled.length > 0 ? filled : EMPTY_LINES
}

export const hasScriptText = ({ lines }: ScriptRow): boolean => lines.some(isFilled)

const inOrder = <Shot extends AnyShot>(shots: readonly Shot[]): Shot[] =>
  [...shots].sort((a, b) => (a.sort ?? 0) - (b.sort ?? 0))

/** Shots of old tasks have no id: their place stands for it. */
const rowIdOf = (shot: AnyShot, index: number): string => shot.shotId || `shot-${index}`

function linesOf({ rewriteTexts, scriptText }: AnyShot): readonly string[] {
  if (rewriteTexts?.length) return rewriteTexts
  return normalizeScriptLines([scriptText ?? ''])
}

export const scriptRowsFromShots = (
  shots: readonly AnyShot[],
  videoFile: FileRecord | undefined,
  t: Translate,
): ScriptRow[] =>
  inOrder(shots).map((shot, index) => {
    const noSourceVideo = !!shot.noSourceVideo
    const { spriteUrl, indexJson } = videoFile ?? {}
    const source = { sourceStartMs: shot.startMs, sourceEndMs: shot.endMs, spriteUrl, indexJson }
    return {
      id: rowIdOf(shot, index),
      title: shot.shotName || t('mixEdit.shotDefault', { index: index + 1 }),
      lines: linesOf(shot),
      durationMs: Math.max(0, (shot.endMs ?? 0) - (shot.startMs ?? 0)) || toShotMs(shot.suggestedDurationMs),
      videoName: noSourceVideo ? '' : videoFile?.name || t('mixEdit.originalVideo'),
      videoUrl: noSourceVideo ? '' : (videoFile?.url ?? ''),
      ...(!noSourceVideo && source),
      noSourceVideo,
    }
  })

/** Shots without a row stay the same objects. */
export function mergeScriptRowsIntoShots<Shot extends AnyShot>(
  shots: readonly Shot[],
  rows: readonly ScriptRow[],
): Shot[] {
  const rowsById = new Map(rows.map((row) => [row.id, row]))
  const rowOf = new Map(inOrder(shots).map((shot, index) => [shot, rowsById.get(rowIdOf(shot, index))]))
  return shots.map((shot) => {
    const row = rowOf.get(shot)
    return row ? { ...shot, rewriteTexts: [...normalizeScriptLines(row.lines)] } : shot
  })
}

export function formatShotDuration(ms: number): string {
  const seconds = Math.max(0, ms) / 1000
  if (seconds >= 60) return `${Math.floor(seconds / 60)}:${twoDigits(Math.floor(seconds % 60))}`
  return `${seconds.toFixed(seconds >= 10 ? 0 : 1)}s`
}
