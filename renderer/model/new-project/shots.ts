// Script shots of a remix task. Stored ones may lack any field or hold numbers as text.
import type { TaskShot } from '../../../common/records/remix'
import { shareLength } from '../tracks/subtitle-fit'

type AnyShot = Partial<TaskShot>

const isFilled = (text: unknown): text is string => typeof text === 'string' && text.trim() !== ''

export function toShotMs(value: unknown): number {
  const number = typeof value === 'string' ? Number.parseInt(value, 10) : value
  return typeof number === 'number' && Number.isFinite(number) ? Math.max(0, Math.round(number)) : 0
}

const rewriteTextsOf = (shot: AnyShot): string[] =>
  Array.isArray(shot.rewriteTexts) ? shot.rewriteTexts.map((text) => String(text ?? '')) : []

export const isShotScriptEmpty = (shot: AnyShot): boolean =>
  !isFilled(shot.scriptText) && !rewriteTextsOf(shot).some(isFilled)

/** What the shot says: its first rewritten text, else the recognised one. */
export const shotScriptText = (shot: AnyShot): string =>
  (rewriteTextsOf(shot).find(isFilled) ?? String(shot.scriptText ?? '')).trim()

export function normalizeShot(shot: AnyShot): TaskShot {
  const startMs = toShotMs(shot.startMs)
  const endMs = toShotMs(shot.endMs)
  const rewriteTexts = rewriteTextsOf(shot)
  const scriptText = String(shot.scriptText ?? rewriteTexts[0] ?? '').trim()
  const isEmpty = !scriptText && !rewriteTexts.some(isFilled)
  return {
    ...shot,
    shotId: String(shot.shotId ?? ''),
    shotName: shot.shotName ?? '',
    sort: shot.sort ?? 0,
    sceneDesc: shot.sceneDesc ?? '',
    startMs,
    endMs,
    suggestedDurationMs: toShotMs(shot.suggestedDurationMs) || Math.max(1, endMs - startMs),
    scriptText: isEmpty ? '' : scriptText,
    rewriteTexts: isEmpty ? [] : rewriteTexts.length > 0 ? rewriteTexts : [scriptText],
  }
}

export const normalizeShots = (shots: readonly AnyShot[] | undefined): TaskShot[] => (shots ?? []).map(normalizeShot)

/** For editing: each shot has a line to write in. */
export const toTableShots = (stored: readonly AnyShot[] | undefined): TaskShot[] =>
  normalizeShots(stored).map((shot) => (shot.rewriteTexts.length ? shot : { ...shot, rewriteTexts: [shot.scriptText] }))

/** Names are stored, so they don't follow the language. */
export const shotLabel = (sort: number): string => `分镜${sort}`

/** Names every shot by its place and tidies its texts. */
export function relabelShots(shots: readonly TaskShot[], nameOf: (sort: number) => string): TaskShot[] {
  return shots.map((shot) => {
    const rewrites = rewriteTextsOf(shot)
      .map((text) => text.trim())
      .filter(Boolean)
    const scriptText = (shot.scriptText ?? '').trim() || rewrites[0] || ''
    const rewriteTexts = rewrites.length > 0 || !scriptText ? rewrites : [scriptText]
    return { ...shot, shotName: nameOf(shot.sort), scriptText, rewriteTexts }
  })
}

/** The subtitles of a text: its parts between commas, Chinese or Latin. */
export function splitAtCommas(text: string): string[] {
  const parts = text
    .split(/[，,]/)
    .map((part) => part.trim())
    .filter(Boolean)
  return parts.length > 0 ? parts : [text.trim()]
}

/** Shares a length in ticks over texts by their numbers of characters. */
export const splitDurationByText = (length: number, texts: readonly string[]): number[] =>
  texts.length > 1
    ? shareLength(
        length,
        texts.map((text) => Math.max(1, [...text].length)),
      )
    : [length]
