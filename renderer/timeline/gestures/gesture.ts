// One press of the pointer from its start to its end. No part of it touches the page or the document.
import type { MixProject } from '../../../common/records/mix-project'
import type { Hit, RowPlace, SlotEnds } from './layout'

const DRAG_THRESHOLD_PX = 4

/** Where the pointer is: on the screen for the threshold, in the document for all else, which may scroll and zoom. */
export interface Place {
  x: number
  y: number
  tick: number
  top: number
}

export interface Press {
  at: Place
  /** The document as it was; every step of the drag starts from it. */
  project: MixProject
  rows: readonly RowPlace[]
  slotEnds: SlotEnds
  /** Nothing when the press went between the clips. */
  hit?: Hit
  /** The clips that move, or those that a rubber band adds to. */
  ids: readonly string[]
  /** What is selected when the press stays a click. */
  clicked: readonly string[]
  playhead: number
}

export type Gesture =
  { phase: 'idle' } | { phase: 'pressed' | 'dragging' | 'clicked' | 'dropped'; press: Press; at: Place }

/** Escape and a lost pointer cancel. */
export type GestureEvent =
  { type: 'press'; press: Press } | { type: 'move'; at: Place } | { type: 'release' } | { type: 'cancel' }

export const IDLE: Gesture = { phase: 'idle' }
export const isActive = ({ phase }: Gesture): boolean => phase === 'pressed' || phase === 'dragging'

/** The very same gesture means that the event came too late and does nothing. */
export function step(gesture: Gesture, event: GestureEvent): Gesture {
  if (event.type === 'press') return { phase: 'pressed', press: event.press, at: event.press.at }
  if (gesture.phase !== 'pressed' && gesture.phase !== 'dragging') return gesture
  if (event.type === 'cancel') return IDLE
  // The last picture counts, not where the button came up: dropped is what was seen.
  if (event.type === 'release') return { ...gesture, phase: gesture.phase === 'dragging' ? 'dropped' : 'clicked' }
  const { x, y } = gesture.press.at
  const isFar = Math.hypot(event.at.x - x, event.at.y - y) >= DRAG_THRESHOLD_PX
  return { ...gesture, at: event.at, phase: isFar ? 'dragging' : gesture.phase }
}
