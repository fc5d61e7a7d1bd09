// Where the picture lies inside a player of any size.
import type { FrameSize } from './export-settings'
import { clamp } from './numbers'
import { DESIGN_HEIGHT } from './text/measures'

export interface ContentRect extends FrameSize {
  left: number
  top: number
}

/** The picture's place in percent of the player. */
export interface FrameLayoutBox {
  widthPercent: number
  heightPercent: number
  maxWidthPercent: number
  maxHeightPercent: number
  leftPercent: number
  topPercent: number
}

export const FULL_FRAME_LAYOUT: Readonly<FrameLayoutBox> = {
  widthPercent: 100,
  heightPercent: 100,
  maxWidthPercent: Number.POSITIVE_INFINITY,
  maxHeightPercent: Number.POSITIVE_INFINITY,
  leftPercent: 0,
  topPercent: 0,
}

const isEmpty = ({ width, height }: FrameSize): boolean => !(width > 0 && height > 0)

/** The largest rectangle of the aspect ratio that fits, centred as films are. */
export function fitContentRect(box: FrameSize, aspectRatio: number): ContentRect {
  if (isEmpty(box) || !(aspectRatio > 0)) return { left: 0, top: 0, width: 0, height: 0 }
  const width = Math.min(box.width, box.height * aspectRatio)
  const height = Math.min(box.height, box.width / aspectRatio)
  return { left: (box.width - width) / 2, top: (box.height - height) / 2, width, height }
}

export function layoutBoxPercent(box: FrameSize, aspectRatio: number): FrameLayoutBox {
  const content = fitContentRect(box, aspectRatio)
  if (isEmpty(content)) return { ...FULL_FRAME_LAYOUT }
  return {
    ...FULL_FRAME_LAYOUT,
    widthPercent: (content.width / box.width) * 100,
    heightPercent: (content.height / box.height) * 100,
    leftPercent: (content.left / box.width) * 100,
    topPercent: (content.top / box.height) * 100,
  }
}

/** Screen pixels for each design pixel of a text. */
export function textScaleForFrame(box: FrameSize, layout: Pick<FrameLayoutBox, 'heightPercent'>): number {
  if (isEmpty(box)) return 1
  return clamp((box.height * layout.heightPercent) / 100 / DESIGN_HEIGHT, 0.1, 4)
}
