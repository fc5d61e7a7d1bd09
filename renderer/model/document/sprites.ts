// Sprite sheets: the thumbnails of a video, laid out in cells on a few large images.

import { coverFrameSeed } from '../../../common/cover-frame'
import { clamp } from '../../../common/numbers'
import type { SpriteIndex } from '../../../common/records/compose'

/** Indexes come from outside; only their frames are sure. */
export type StoredSpriteIndex = Partial<SpriteIndex> & Pick<SpriteIndex, 'frames'>
export type SpriteFrame = Pick<SpriteIndex['frames'][number], 'sheet' | 'x' | 'y'>

export function parseSpriteIndex(json?: string | null): StoredSpriteIndex | undefined {
  if (!json) return undefined
  try {
    const index = JSON.parse(json)
    return Array.isArray(index?.frames) && index.frames.length > 0 ? index : undefined
  } catch {
    return undefined
  }
}

/** Absolute addresses of all sheets, the given one being the first. */
export function spriteSheetUrls(spriteUrl?: string | null, index?: Pick<Partial<SpriteIndex>, 'images'>): string[] {
  if (!spriteUrl) return []
  const names = index?.images?.length ? index.images : ['']
  return names.map((name, position) => {
    if (/^[a-z][a-z\d+.-]*:\/\//i.test(name)) return name
    return position === 0 ? spriteUrl : besides(spriteUrl, name)
  })
}

function besides(spriteUrl: string, name: string): string {
  if (!name || !URL.canParse(spriteUrl)) return name
  const { protocol, host } = new URL(spriteUrl)
  return `${protocol}//${host}/${name.replace(/^\//, '')}`
}

export function spriteFrameAt(seconds: number, index: StoredSpriteIndex): SpriteFrame | undefined {
  const time = clamp(seconds, 0, Math.max(0.001, index.duration ?? Number.POSITIVE_INFINITY))
  return index.frames.findLast((frame) => frame.time <= time) ?? index.frames[0]
}

export interface VariantFrameChoice {
  /** How many frames to choose from. */
  slots: number
  fromSeconds: number
  variantIndex: number
}

/** The cover frame of a variant: variants of the same material show different ones. */
export function variantSpriteFrame(
  index: StoredSpriteIndex,
  { slots, fromSeconds, variantIndex }: VariantFrameChoice,
): SpriteFrame | undefined {
  const count = Math.max(1, Math.round(slots))
  const later = index.frames.filter((frame) => frame.time + 0.001 >= Math.max(0, fromSeconds)).slice(0, count)
  const choice = later.length >= 2 ? later : index.frames.slice(-count)
  return choice[coverFrameSeed(variantIndex) % choice.length]
}

export interface SpriteGeometry {
  sheetWidth: number
  sheetHeight: number
  offsetX: number
  offsetY: number
}

/** How large a sheet is drawn and how far it is shifted so that a box shows one of its cells. */
export function spriteSheetGeometry(
  index: Partial<SpriteIndex>,
  frame: Pick<SpriteFrame, 'x' | 'y'>,
  boxWidth: number,
  boxHeight: number,
  fit: 'cover' | 'contain' = 'cover',
): SpriteGeometry {
  const sizeOf = (size: number | undefined, usual: number) => Math.max(1, size ?? usual)
  const thumbWidth = sizeOf(index.thumbWidth, 180)
  const thumbHeight = sizeOf(index.thumbHeight, 320)
  const scales = [boxWidth / thumbWidth, boxHeight / thumbHeight]
  const scale = fit === 'cover' ? Math.max(...scales) : Math.min(...scales)
  const width = thumbWidth * scale
  const height = thumbHeight * scale
  return {
    sheetWidth: sizeOf(index.columns, 5) * width,
    sheetHeight: sizeOf(index.rows, 5) * height,
    offsetX: -Math.floor(frame.x / thumbWidth) * width - (width - boxWidth) / 2,
    offsetY: -Math.floor(frame.y / thumbHeight) * height - (height - boxHeight) / 2,
  }
}

export function spriteFrameBackgroundStyle(
  sheetUrl: string,
  index: Partial<SpriteIndex>,
  frame: Pick<SpriteFrame, 'x' | 'y'>,
  boxWidth: number,
  boxHeight: number,
  fit: 'cover' | 'contain' = 'cover',
) {
  const { sheetWidth, sheetHeight, offsetX, offsetY } = spriteSheetGeometry(index, frame, boxWidth, boxHeight, fit)
  return {
    backgroundImage: `url(${JSON.stringify(sheetUrl)})`,
    backgroundSize: `${sheetWidth}px ${sheetHeight}px`,
    backgroundPosition: `${offsetX}px ${offsetY}px`,
    backgroundRepeat: 'no-repeat',
  } as const
}
