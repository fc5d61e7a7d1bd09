const PICTURE = { width: 1920, height: 1080 }
/** Where the empty part of the picture begins. */
const ANCHOR = 1152
const CARD_WIDTH = 420
const LEAST_LEFT = 72
const LEAST_RIGHT = 48
export const FIRST_CARD_LEFT = 930

/** The card stands in the picture's empty part, and always wholly inside the page. */
export function cardLeft(width: number, height: number): number {
  const scale = Math.max(width / PICTURE.width, height / PICTURE.height)
  return Math.max(LEAST_LEFT, Math.min(ANCHOR * scale, width - CARD_WIDTH - LEAST_RIGHT))
}
