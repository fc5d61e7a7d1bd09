// What the random rules choose from. An id names a tile of the drawer and nothing else.

const idsFrom = (first: number, step: number, count: number): readonly string[] =>
  Array.from({ length: count }, (_, position) => `13:${first + position * step}`)

export const VOICE_CHOICES = idsFrom(463, 2, 42)
export const BACKGROUND_CHOICES = idsFrom(617, 1, 4)
export const SOLID_COLOR_CHOICES = idsFrom(690, 1, 64)
export const EFFECT_CHOICES = idsFrom(864, 3, 19)

/** Shots that effects can be limited to. */
export const SHOT_CHOICES: readonly string[] = ['1', '2', '3']
