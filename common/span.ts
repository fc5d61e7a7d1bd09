/** A place in a film, in seconds. */
export interface Span {
  timelineStart: number
  timelineDuration: number
}

export const endOf = ({ timelineStart, timelineDuration }: Span): number => timelineStart + timelineDuration

/** Far less than a frame, far more than rounding loses. */
export const TIME_NOISE = 0.0005

export const isWithin = (span: Span, time: number): boolean =>
  time + TIME_NOISE >= span.timelineStart && time + TIME_NOISE < endOf(span)
