// How two pictures are mixed at one moment of a transition. The film's transitions are FFmpeg's; these are their formulas.
import { clamp } from '../../../common/numbers'

const smoothStep = (from: number, to: number, value: number): number => {
  const share = clamp((value - from) / (to - from), 0, 1)
  return share * share * (3 - 2 * share)
}

export type TransitionFrame =
  /** Each picture's share; what is missing to 1 is black. */
  | { kind: 'blend'; outgoing: number; incoming: number }
  /** Grains of the incoming picture, as many as its share. */
  | { kind: 'grain'; incoming: number }
  /** Both move along the axis, the incoming one behind the other, by this part of the frame. */
  | { kind: 'slide'; axis: 'x' | 'y'; by: number }
  /** The incoming picture is seen right of this part of the width. */
  | { kind: 'wipe'; left: number }
  /** The incoming picture's share at some distances from the middle, 1 being that of the corners. */
  | { kind: 'circle'; stops: { distance: number; incoming: number }[] }
  /** Side of the squares in parts of the shorter side. */
  | { kind: 'squares'; side: number; incoming: number }

const CIRCLE_STOPS = 16
const SQUARE_STEPS = 50
const LARGEST_SQUARE = 1 / 20

export function transitionFrame(type: string | undefined, progress: number): TransitionFrame {
  const came = clamp(Number.isFinite(progress) ? progress : 0, 0, 1)
  const left = 1 - came
  switch (type) {
    case 'fadeblack':
      return {
        kind: 'blend',
        outgoing: left * smoothStep(0.8, 1, left),
        incoming: came * (1 - smoothStep(0.2, 1, left)),
      }
    case 'dissolve':
      return { kind: 'grain', incoming: came }
    case 'wipeleft':
      return { kind: 'wipe', left }
    case 'slideleft':
      return { kind: 'slide', axis: 'x', by: came }
    case 'slideup':
      return { kind: 'slide', axis: 'y', by: came }
    case 'circleopen': {
      const stops = Array.from({ length: CIRCLE_STOPS + 1 }, (_, stop) => {
        const distance = stop / CIRCLE_STOPS
        return { distance, incoming: 1 - smoothStep(0, 1, distance + (left - 0.5) * 3) }
      })
      return { kind: 'circle', stops }
    }
    case 'pixelize': {
      const size = Math.ceil(Math.min(came, left) * SQUARE_STEPS) / SQUARE_STEPS
      return { kind: 'squares', side: 2 * size * LARGEST_SQUARE, incoming: came }
    }
    default:
      return { kind: 'blend', outgoing: left, incoming: came }
  }
}
