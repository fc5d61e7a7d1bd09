// Collects the inputs and filters of one film. Each kind of layer adds its own.
import { frameSecondsOf, snapSecondsToFrame } from '../../../common/transitions'

/** Where a filter reads: a stream of an input such as "0:v", or what another filter gave. */
export type Label = string

export class FilterGraph {
  readonly inputArgs: string[] = []
  readonly statements: string[] = []
  #inputs = 0

  /** `source` ends with "-i" and its file. Answers the input's number. */
  input(source: readonly string[]): number {
    this.inputArgs.push(...source)
    return this.#inputs++
  }

  /** Puts filters behind each other and answers where their result is read. */
  filter(from: Label | readonly Label[], filters: readonly (string | false | undefined)[]): Label {
    const label = `f${this.statements.length}`
    const sources = [from].flat().map((source) => `[${source}]`)
    this.statements.push(`${sources.join('')}${filters.filter(Boolean).join(',')}[${label}]`)
    return label
  }

  /** The same picture several times, since a label can be read only once. */
  split(from: Label, count: number): Label[] {
    const labels = Array.from({ length: count }, (_, copy) => `f${this.statements.length}_${copy}`)
    this.statements.push(`[${from}]split=${count}${labels.map((label) => `[${label}]`).join('')}`)
    return labels
  }

  get text(): string {
    return this.statements.join(';')
  }
}

/** Makes a value safe inside a filter's option. Backslashes become slashes, as paths may be written. */
export const escapeFilterValue = (value: string): string =>
  value.replaceAll('\\', '/').replace(/[:,'[\]]/g, (character) => `\\${character}`)

/** A quote can't be escaped between quotes: they are closed for it and opened again. */
export const quoteFilterValue = (value: string): string => `'${escapeFilterValue(value).replaceAll("\\'", "\\'\\''")}'`

const SMALLEST_TURN_DEGREES = 0.01

/** Turns a picture and lets the one below show through; the corners that turning adds are empty. */
export function seeThrough(opacity: number, degrees: number): string[] {
  const angle = ((degrees * Math.PI) / 180).toFixed(6)
  return [
    ...(opacity < 1 ? ['format=rgba', `colorchannelmixer=aa=${opacity.toFixed(3)}`] : []),
    ...(Math.abs(degrees) > SMALLEST_TURN_DEGREES
      ? ['format=rgba|yuva420p', `rotate=${angle}:ow=rotw(${angle}):oh=roth(${angle}):c=black@0`]
      : []),
  ]
}

/** When a clip is seen, in seconds half a frame before its first frame and before the one after its last: rounding can't reach it there. */
export interface FrameWindow {
  from: number
  to: number
}

/** Nothing when no frame shows the clip. */
export function frameWindow(start: number, length: number, duration: number, fps: number): FrameWindow | undefined {
  const from = snapSecondsToFrame(start, fps)
  const to = snapSecondsToFrame(Math.min(duration, start + length), fps)
  const half = frameSecondsOf(fps) / 2
  return to - from > half ? { from: from - half, to: to - half } : undefined
}

/** An expression that is 1 within the window and 0 outside. */
export const during = ({ from, to }: FrameWindow): string => `between(t,${from.toFixed(6)},${to.toFixed(6)})`
export const enableDuring = (window: FrameWindow): string => `enable='${during(window)}'`

/** Whether a clip is on the screen during some frames of the film, the last of which is not counted. */
export const isSeen = ({ from, to }: FrameWindow, frames: { from: number; to: number }, fps: number): boolean =>
  from * fps < frames.to - 0.5 && to * fps > frames.from
