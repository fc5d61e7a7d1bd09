/*
 * Splits one shot into two at a character of its script and works out the matching time in the
 * video and the matching place in each rewritten line. The planning step settles the script offset
 * first and derives the time and the rewrite offset from it, so text and video are cut by the same
 * anchor. The splitting step finds the shot, checks that it may be split, asks for a plan and then
 * cuts all its lines. Neither step throws for an impossible cut; a translated reason comes back
 * instead.
 */
import { clamp } from '../../../../common/numbers'
import type { TaskShot } from '../../../../common/records/remix'
import { translate } from '../../../i18n/translate'
import { newClientUuid } from '../../../voice/tts-client'
import { EASY_MIX_SHOT_LIMIT, relabelInOrder } from '../document/change-shots'
import {
  cutText,
  proportionalOffset,
  roundHalfUp,
  sameScriptText,
  shotSplitText,
  wholeCharacterOffset,
} from './script-text'
import {
  hasSplitAsrWords,
  joinedText,
  type ShotSpan,
  scriptOffsetToTimeMs,
  wordEndOffsets,
  wordsOfSpan,
} from './script-times'

/**
 * Shortest piece in milliseconds on either side of a cut. Exactly 300 is still allowed: a shot
 * from 1000 to 2000 can be cut at 1300, but not at 1299 or 1701.
 */
export const MIN_SPLIT_SEGMENT_MS = 300

export interface ShotSplitRequest extends ShotSpan {
  scriptText: string
  rewriteTexts: readonly string[]
  /**
   * Counted in UTF-16 units of scriptText. It may be fractional or out of range, since planning
   * rounds and clamps it.
   */
  anchorOffset: number
  /** Keeps the cut where it is; otherwise it moves to the end of a spoken word. */
  exactAnchor?: boolean
}

/**
 * After a refusal the offsets are 0, the previews are empty and splitTimeMs is the start of the
 * shot, so check valid before using them.
 */
export interface ShotSplitPlan {
  valid: boolean
  reason?: string
  /** "A": every line is the script itself and is cut at the same place. "B": each at its own place, in proportion. */
  path: 'A' | 'B'
  splitIdxForScript: number
  /**
   * Counted in the trimmed first rewrite line, or in the script when that line is blank; it
   * doesn't fit the other lines.
   */
  splitIdxForRewrite: number
  splitTimeMs: number
  leftRewritePreview: string
  rightRewritePreview: string
}

type SplitErrorKey = Extract<Parameters<typeof translate>[0], `splitError.${string}`>

function refusal(key: Exclude<SplitErrorKey, 'splitError.segmentTooShortMs'>, splitTimeMs: number): ShotSplitPlan {
  return {
    valid: false,
    reason: translate(key),
    path: 'A',
    splitIdxForScript: 0,
    splitIdxForRewrite: 0,
    splitTimeMs,
    leftRewritePreview: '',
    rightRewritePreview: '',
  }
}

/**
 * Keeps at least one unit on both sides. For a text of 0 or 1 units the clamp gives 1, which the
 * planner's range check then refuses.
 */
const insideText = (offset: number, text: string): number =>
  wholeCharacterOffset(text, clamp(offset, 1, Math.max(1, text.length - 1)))

/** To the nearest end of a spoken word, where the script is exactly what was spoken; the earlier of two equally near. */
export function snapSplitAnchor(anchor: number, script: string, span: ShotSpan): number {
  const place = insideText(roundHalfUp(anchor), script)
  const words = wordsOfSpan(span)
  // Word ends are counted in the joined words, so after an edit to the script they would point at
  // the wrong characters.
  if (!words.length || joinedText(words) !== script) return place
  const ends = wordEndOffsets(words).filter((end) => end > 0 && end < script.length)
  // Place 5 between ends 3 and 7 gives 3, because an equal distance doesn't replace the best so
  // far. Without an inner word end the place itself is returned.
  return ends.reduce((best, end) => (Math.abs(end - place) < Math.abs(best - place) ? end : best), ends[0] ?? place)
}

/** Where a text that may differ from the script is cut. */
const rewriteOffset = (script: string, text: string, offset: number, path: 'A' | 'B'): number =>
  wholeCharacterOffset(text, path === 'A' ? offset : proportionalOffset(script, text, offset))

export function planShotSplit(request: ShotSplitRequest): ShotSplitPlan {
  const { scriptText: script, anchorOffset, exactAnchor = false, shotStartMs, shotEndMs } = request
  const texts = request.rewriteTexts.length ? request.rewriteTexts : ['']
  const primary = texts[0]?.trim() || script
  const wished = clamp(roundHalfUp(anchorOffset), 0, script.length)
  const anchor = exactAnchor ? insideText(wished, script) : snapSplitAnchor(wished, script, request)
  if (!script.trim()) return refusal('splitError.emptyScript', shotStartMs)
  if (anchor <= 0 || anchor >= script.length) return refusal('splitError.pickValid', shotStartMs)

  // One differing line puts all lines on path B, even those equal to the script.
  const path = [primary, ...texts].every((text) => sameScriptText(text, script)) ? 'A' : 'B'
  const splitIdxForRewrite = rewriteOffset(script, primary, anchor, path)
  if (splitIdxForRewrite <= 0 || splitIdxForRewrite >= primary.length)
    return refusal('splitError.splitInvalid', shotStartMs)
  const splitTimeMs = scriptOffsetToTimeMs(script, anchor, request)
  if (Math.min(splitTimeMs - shotStartMs, shotEndMs - splitTimeMs) < MIN_SPLIT_SEGMENT_MS)
    return refusal('splitError.segmentTooShort', shotStartMs)
  const [leftRewritePreview, rightRewritePreview] = cutText(primary, splitIdxForRewrite)
  if (!leftRewritePreview || !rightRewritePreview) return refusal('splitError.noRewrite', shotStartMs)
  return {
    valid: true,
    path,
    splitIdxForScript: anchor,
    splitIdxForRewrite,
    splitTimeMs,
    leftRewritePreview,
    rightRewritePreview,
  }
}

export type ShotSplit = { ok: true; shots: TaskShot[] } | { ok: false; reason: string }

/** The second half is a new shot right behind the first. */
export function splitShotAtAnchor(
  shots: readonly TaskShot[],
  shotId: string,
  anchorOffset: number,
  asrJson: unknown,
): ShotSplit {
  const refuse = (key: Parameters<typeof refusal>[0]): ShotSplit => ({ ok: false, reason: translate(key) })
  // An unknown id gives -1, and reading the array there gives undefined, which is refused below.
  const place = shots.findIndex((shot) => shot.shotId === shotId)
  const shot = shots[place]
  if (!shot) return refuse('splitError.shotMissing')
  const { startMs, endMs } = shot
  const text = shotSplitText(shot)
  if (!hasSplitAsrWords(shot, asrJson, startMs, endMs)) return refuse('splitError.asrWordsMissing')
  // A split adds one shot, so a list already at the limit can't take it.
  if (shots.length >= EASY_MIX_SHOT_LIMIT) return refuse('splitError.shotLimit')
  // exactAnchor is left out, so the cut moves to a word end whenever the script matches the spoken
  // words.
  const plan = planShotSplit({
    scriptText: text,
    rewriteTexts: shot.rewriteTexts,
    anchorOffset,
    shotStartMs: startMs,
    shotEndMs: endMs,
    asrJson,
  })
  if (!plan.valid) return { ok: false, reason: plan.reason ?? '' }

  const { splitIdxForScript: offset, splitTimeMs, path } = plan
  const [leftScript, rightScript] = cutText(text, offset)
  if (!leftScript || !rightScript) return refuse('splitError.noScript')
  const texts = shot.rewriteTexts.length ? shot.rewriteTexts : ['']
  // Each line gets its own offset by the plan's path. The plan's rewrite offset isn't reused, as
  // it was counted in the trimmed first line.
  const halves = texts.map((line) => cutText(line, rewriteOffset(text, line, offset, path)))
  if (halves.some(([left, right]) => !left.trim() || !right.trim())) return refuse('splitError.noRewrite')

  // Keeps the old shotId and all fields not replaced here. A shot from 1000 to 4000 cut at 2500
  // gives two halves of 1500 ms that meet without a gap.
  const first: TaskShot = {
    ...shot,
    scriptText: leftScript,
    endMs: splitTimeMs,
    suggestedDurationMs: Math.max(1, splitTimeMs - startMs),
    rewriteTexts: halves.map(([left]) => left),
  }
  // Built field by field, so optional fields of the old shot don't carry over to it.
  const second: TaskShot = {
    shotId: newClientUuid(),
    shotName: '',
    sort: 0,
    sceneDesc: '',
    scriptText: rightScript,
    startMs: splitTimeMs,
    endMs,
    suggestedDurationMs: Math.max(1, endMs - splitTimeMs),
    rewriteTexts: halves.map(([, right]) => right),
  }
  // toSpliced works on a copy, so the caller's array keeps its entries.
  return { ok: true, shots: relabelInOrder(shots.toSpliced(place, 1, first, second)) }
}
