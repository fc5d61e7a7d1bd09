import type { WheelEvent } from 'react'

/** For a strip that is wider than its place: most mice have a wheel for one direction only. */
export const scrollAcross = ({ currentTarget, deltaY }: WheelEvent) => {
  currentTarget.scrollLeft += deltaY
}
