// Segments laid end to end; lengths in seconds. Transitions do not shorten the line.
import { normalizeTransition } from '../../../common/transitions'

const lengthOf = (length: number | undefined): number => Math.max(0, length ?? 0)

/** Length of the transition into each segment: at most half of the shorter neighbour, none into the first. */
export const transitionDurations = (lengths: readonly number[], transitions: readonly unknown[]): number[] =>
  lengths.map((length, index) => {
    const transition = index > 0 ? normalizeTransition(transitions[index]) : undefined
    const shorter = Math.min(lengthOf(length), lengthOf(lengths[index - 1]))
    return transition ? Math.min(transition.durationSeconds, shorter / 2) : 0
  })

export function cumulativeStarts(lengths: readonly number[]): number[] {
  let end = 0
  return lengths.map((length) => {
    const start = end
    end += lengthOf(length)
    return start
  })
}

export const sequenceDuration = (lengths: readonly number[]): number =>
  lengths.reduce((sum, length) => sum + lengthOf(length), 0)
