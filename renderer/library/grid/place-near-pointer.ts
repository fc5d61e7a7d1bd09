export interface Point {
  x: number
  y: number
}
export interface Size {
  width: number
  height: number
}

const GAP = 8
const USUAL_SIZE: Size = { width: 148, height: 84 }

/** Right below the pointer, or on its other side where the window ends. */
export function placeNearPointer({ x, y }: Point, size: Size = USUAL_SIZE): { left: number; top: number } {
  const along = (pointer: number, length: number, whole: number) => {
    const after = pointer + GAP
    return Math.max(GAP, Math.round(after + length + GAP > whole ? pointer - GAP - length : after))
  }
  return { left: along(x, size.width, innerWidth), top: along(y, size.height, innerHeight) }
}
