// New lines are typed into the table one shot after another. What is seen follows from the plan and the time alone, so
// frames that are left out never slow it down.
import type { TaskShot } from '../../../../../common/records/remix'
import { type LinesByShot, type RewriteImportMode, writtenLines } from './merge-rewrite'

const REWRITE_STREAM_TARGET_MS = 4200
const REWRITE_STREAM_MIN_CPS = 40
const REWRITE_STREAM_MAX_CPS = 260
export const REWRITE_STREAM_START_DELAY_MS = 160
const REWRITE_STREAM_PAUSE_UNITS = 8

interface PlannedLine {
  startUnit: number
  textUnits: number
  text: string
  lineIndex: number
}
interface PlannedShot {
  shotId: string
  base: string[]
  /** Lines that stand there from the beginning. */
  prefix: string[]
  overwrite: boolean
  entries: PlannedLine[]
}

/** Counted in units: UTF-16 units of the text, and as many for each pause. */
export interface RewriteStreamPlan {
  shots: PlannedShot[]
  shotIds: string[]
  totalChars: number
  totalUnits: number
  pauses: number
}

export interface RewriteStreamFrame {
  texts: ReadonlyMap<string, readonly string[]>
  started: ReadonlySet<string>
  activeShotId?: string
  done: boolean
}

/** How many lines at the beginning were there before. */
export function countKeptPrefixLines(base: readonly string[], target: readonly string[]): number {
  const firstNew = target.findIndex((line) => !base.includes(line.trim()))
  return firstNew < 0 ? target.length : firstNew
}

interface PlanOptions {
  mode?: RewriteImportMode
  pauseUnits?: number
}

/** Only shots with known earlier lines take part. */
export function buildRewriteStreamPlan(
  shots: readonly TaskShot[],
  baseLines: LinesByShot,
  { mode = 'OVERWRITE', pauseUnits = REWRITE_STREAM_PAUSE_UNITS }: PlanOptions = {},
): RewriteStreamPlan {
  const pause = Math.max(0, pauseUnits)
  const overwrite = mode !== 'APPEND'
  const plan: RewriteStreamPlan = { shots: [], shotIds: [], totalChars: 0, totalUnits: 0, pauses: 0 }
  for (const { shotId, rewriteTexts } of shots) {
    const known = baseLines[shotId]
    if (!known) continue
    const base = writtenLines(known)
    const target = rewriteTexts.length ? rewriteTexts : ['']
    const kept = overwrite ? 0 : countKeptPrefixLines(base, target)
    const entries: PlannedLine[] = []
    for (const [index, text] of target.slice(kept).entries()) {
      entries.push({ startUnit: plan.totalUnits, textUnits: text.length, text, lineIndex: kept + index })
      plan.totalChars += text.length
      plan.totalUnits += text.length + pause
      if (pause) plan.pauses++
    }
    plan.shots.push({ shotId, base, prefix: target.slice(0, kept), overwrite, entries })
    plan.shotIds.push(shotId)
  }
  return plan
}

export function rewriteStreamCharsPerSecond(totalChars: number, targetMs = REWRITE_STREAM_TARGET_MS): number {
  if (totalChars <= 0) return REWRITE_STREAM_MAX_CPS
  const speed = (totalChars / Math.max(1, targetMs)) * 1000
  return Math.min(REWRITE_STREAM_MAX_CPS, Math.max(REWRITE_STREAM_MIN_CPS, speed))
}

export function rewriteStreamFrame(plan: RewriteStreamPlan, units: number): RewriteStreamFrame {
  const reached = Math.max(0, Math.floor(units))
  const done = reached >= plan.totalUnits
  const texts = new Map<string, readonly string[]>()
  const started = new Set<string>()
  let lastTouched: string | undefined
  let typing: string | undefined
  for (const { shotId, prefix, entries } of plan.shots) {
    const lines = [...prefix]
    if (!entries.length) started.add(shotId)
    for (const { startUnit, textUnits, text, lineIndex } of entries) {
      if (reached <= startUnit) break
      started.add(shotId)
      const typed = reached - startUnit
      // Half an emoji would show as a question mark.
      lines[lineIndex] = text.slice(0, typed).replace(/[\uD800-\uDBFF]$/, '')
      if (typed < textUnits) {
        typing = shotId
        break
      }
      lastTouched = shotId
    }
    texts.set(shotId, lines)
  }
  return { texts, started, activeShotId: typing ?? (done ? undefined : lastTouched), done }
}
