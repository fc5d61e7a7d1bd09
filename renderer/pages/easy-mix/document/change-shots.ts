// What adding, deleting and moving do to the list of shots. Each answers a new list.
import type { TaskShot } from '../../../../common/records/remix'
import { shotLabel } from '../../../model/new-project/shots'
import { newClientUuid } from '../../../voice/tts-client'
import { originalScriptLines } from './shot-texts'

export const EASY_MIX_SHOT_LIMIT = 80
export const NEW_SHOT_DURATION_MS = 3000

/** Numbers and names all shots by their places. Those that stay where they are stay the same objects. */
export const relabelInOrder = (shots: readonly TaskShot[]): TaskShot[] =>
  shots.map((shot, index) => {
    const sort = index + 1
    const shotName = shotLabel(sort)
    return shot.sort === sort && shot.shotName === shotName ? shot : { ...shot, sort, shotName }
  })

/** An empty shot behind the last one. */
export function newShotAfter(anchor: TaskShot | undefined): TaskShot {
  const startMs = anchor ? Math.max(anchor.endMs, anchor.startMs + 1) : 0
  return {
    shotId: newClientUuid(),
    shotName: '',
    sort: 0,
    sceneDesc: '',
    startMs,
    endMs: startMs + NEW_SHOT_DURATION_MS,
    suggestedDurationMs: NEW_SHOT_DURATION_MS,
    scriptText: '',
    rewriteTexts: [''],
    noSourceVideo: true,
  }
}

/** Behind the last shot when there is none with that id any more. */
export function insertShotBehind(shots: readonly TaskShot[], anchorId: string | undefined, shot: TaskShot): TaskShot[] {
  const anchor = shots.findIndex(({ shotId }) => shotId === anchorId)
  return relabelInOrder(shots.toSpliced(anchor < 0 ? shots.length : anchor + 1, 0, shot))
}

export type ShotRemoval =
  | { ok: true; shots: TaskShot[]; absorbTargetShotId: string }
  | { ok: false; reason: '分镜不能为空' | '至少保留 1 个分镜' | '分镜不存在' }

function mergeShotSpans(kept: TaskShot, removed: TaskShot): TaskShot {
  const startMs = Math.min(kept.startMs, removed.startMs)
  const endMs = Math.max(kept.endMs, removed.endMs)
  return { ...kept, startMs, endMs, suggestedDurationMs: Math.max(1, endMs - startMs) }
}

/** The shot before it, or the second one, takes over its stretch of the source video. */
export function removeShotIntoNeighbour(shots: readonly TaskShot[], shotId: string): ShotRemoval {
  if (!shots.length) return { ok: false, reason: '分镜不能为空' }
  if (shots.length === 1) return { ok: false, reason: '至少保留 1 个分镜' }
  const place = shots.findIndex((shot) => shot.shotId === shotId)
  const removed = shots[place]
  const neighbour = shots[place > 0 ? place - 1 : 1]
  if (!removed || !neighbour) return { ok: false, reason: '分镜不存在' }
  const widened = removed.noSourceVideo ? neighbour : mergeShotSpans(neighbour, removed)
  const rest = shots.filter((shot) => shot !== removed).map((shot) => (shot === neighbour ? widened : shot))
  return { ok: true, shots: relabelInOrder(rest), absorbTargetShotId: neighbour.shotId }
}

/** `place` counts the other shots only. */
export function moveShot(shots: readonly TaskShot[], shotId: string, place: number): readonly TaskShot[] {
  const moved = shots.find((shot) => shot.shotId === shotId)
  if (!moved || shots.indexOf(moved) === place) return shots
  return relabelInOrder(shots.filter((shot) => shot !== moved).toSpliced(place, 0, moved))
}

/** The shots in another's order; those that it lacks go to the end. */
export function orderLike(shots: readonly TaskShot[], ids: readonly string[]): TaskShot[] {
  const placeOf = ({ shotId }: TaskShot) => {
    const place = ids.indexOf(shotId)
    return place < 0 ? ids.length : place
  }
  return relabelInOrder(shots.toSorted((a, b) => placeOf(a) - placeOf(b)))
}

export const isSameOrder = (a: readonly TaskShot[], b: readonly TaskShot[]): boolean =>
  a.length === b.length && a.every(({ shotId }, index) => shotId === b[index]?.shotId)

export const restoreOriginalLines = (shots: readonly TaskShot[]): TaskShot[] =>
  shots.map((shot) => ({ ...shot, rewriteTexts: originalScriptLines(shot) }))

/** The very same list when the shot has these lines, or is gone. */
export function withLines(shots: readonly TaskShot[], shotId: string, lines: readonly string[]): readonly TaskShot[] {
  const place = shots.findIndex((shot) => shot.shotId === shotId)
  const shot = shots[place]
  const rewriteTexts = lines.length ? [...lines] : ['']
  const isSame =
    shot?.rewriteTexts.length === rewriteTexts.length &&
    shot.rewriteTexts.every((line, index) => line === rewriteTexts[index])
  return shot && !isSame ? shots.with(place, { ...shot, rewriteTexts }) : shots
}
