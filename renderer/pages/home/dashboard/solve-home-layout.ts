import { clamp } from '../../../../common/numbers'

/** In CSS pixels. */
export interface HomeLayoutInput {
  /** The height to lay out for. */
  height: number
  windowHeight: number
  windowWidth: number
  /** Width of a row of the page. */
  contentW: number
  /** What title, create bar and shortcuts take together. */
  createFixed: number
  /** Heads of the two strips, with their margins. */
  inspireHeaderH: number
  recentHeaderH: number
  /** Cards there are. */
  inspireCount: number
  recentCount: number
  allowInspireWrap: boolean
}

export interface HomeLayoutSolution {
  pagePt: number
  pagePb: number
  createTop: number
  titleGap: number
  bandGap: number
  featureMinH: number
  /** Left for the two strips. */
  fillH: number
  inspireThumbW: number
  inspireThumbH: number
  inspireGap: number
  /** Cards in a row. */
  inspireCount: number
  inspireRowMaxW: number
  recentThumbW: number
  recentThumbH: number
  recentGap: number
  strip: { stripCount: number; thumbW: number; thumbH: number }
}

const ROW_MAX_W = 2347
const SMALLEST_W = 88
const WRAPPED_W = 160
const LEAST_FILL_H = 184
const LEAST_GAP = 26
const MOST_GAP = 44
/** Heights of a card for each pixel of its width. */
const RECENT_RATIO = 1.44
const INSPIRE_RATIO = 1.22
const BOTH_RATIOS = RECENT_RATIO + INSPIRE_RATIO
/** Rail and page edges, where the window's width is not known. */
const BESIDE_CONTENT_W = 332

const lerp = (from: number, to: number, share: number) => from + (to - from) * share
const sizeOf = (value: number) => Math.max(0, Number.isFinite(value) ? value : 0)
const countOf = (value: number) => Math.round(Number.isFinite(value) ? value : 0)

/** 1 for a page of 700 px and less, 0 from 1080 px on. */
const compactness = (height: number) => clamp(1 - (height - 700) / 380, 0, 1)

export const compactSize = (roomy: number, compact: number, height: number) =>
  Math.round(lerp(roomy, compact, compactness(height)))

interface Thumbs {
  width: number
  recentH: number
  inspireH: number
}
const thumbsOf = (width: number): Thumbs => ({
  width,
  recentH: Math.round(RECENT_RATIO * width),
  inspireH: Math.round(INSPIRE_RATIO * width),
})

/** As large as height and width allow, with every card of a strip in one row. */
function fitThumbs(first: number, fillH: number, spareOf: (thumbs: Thumbs) => number, widest: number): Thumbs {
  let thumbs = thumbsOf(first)
  const together = thumbs.recentH + thumbs.inspireH
  if (together > fillH) thumbs = thumbsOf(Math.max(SMALLEST_W, Math.floor((first * fillH) / together)))
  const spare = spareOf(thumbs)
  if (spare > 8) thumbs = thumbsOf(thumbs.width + Math.floor(spare / BOTH_RATIOS))
  return widest > 0 && widest < thumbs.width ? thumbsOf(Math.max(SMALLEST_W, widest)) : thumbs
}

/** Spacings, card sizes and card counts of the home page, so that it fills its window. */
export function solveHomeLayout(input: HomeLayoutInput): HomeLayoutSolution {
  const height = sizeOf(input.height)
  const contentW = sizeOf(input.contentW)
  const { allowInspireWrap: wraps } = input
  const [recentCount, inspireCount] = [countOf(input.recentCount), countOf(input.inspireCount)]
  const compact = (roomy: number, tight: number) => compactSize(roomy, tight, height)

  const pagePt = compact(26, 18)
  const titleGap = compact(30, 22)
  const createTop = clamp(40 + Math.round(sizeOf(input.windowHeight) * 0.03), 40, 88)
  const roomForCards = clamp((height - 760) / 320, 0, 1) + clamp((760 - height) / 120, 0, 1)
  const featureMinH = Math.round(lerp(88, 60, compactness(height)) + 40 * roomForCards)

  const available = Math.max(0, height - 12)
  const heads = Math.max(0, input.inspireHeaderH) + Math.max(0, input.recentHeaderH)
  const fixed = Math.max(0, input.createFixed) + heads + 58 + pagePt + 8 + createTop + titleGap
  const gapCap = clamp(compact(72, 56), 14, 72)
  const leftFor = (gap: number) => available - (fixed + 3 * gap)
  const fill = (gap: number) => Math.max(LEAST_FILL_H, leftFor(gap))
  const bandGapFor = ({ recentH, inspireH }: Thumbs) =>
    clamp(Math.min(gapCap, Math.floor((available - fixed - recentH - inspireH) / 3)), 14, 72)

  const firstW = wraps ? WRAPPED_W : Math.max(SMALLEST_W, Math.floor(fill(compact(34, 24)) / BOTH_RATIOS))
  const firstGap = bandGapFor(thumbsOf(firstW))
  const fillH = fill(firstGap)

  const rowW = Math.min(contentW, ROW_MAX_W)
  const windowWidth = Number.isFinite(input.windowWidth) ? input.windowWidth : contentW + BESIDE_CONTENT_W
  const inRow = Math.min(inspireCount, windowWidth > 1920 ? 9 : 8)
  const widest = inspireCount > 1 ? Math.floor((rowW - (inRow - 1) * LEAST_GAP) / inRow) : 0
  const spareOf = ({ recentH, inspireH }: Thumbs) => leftFor(firstGap) - (recentH + inspireH)
  const thumbs = wraps ? thumbsOf(firstW) : fitThumbs(firstW, fillH, spareOf, widest)
  const { width, recentH, inspireH } = thumbs

  const fitting = (gap: number) => clamp(Math.floor((rowW + gap) / (width + gap)), 1, 20)
  const row = fitting(LEAST_GAP)
  const shown = (count: number) => clamp(Math.min(count > 0 ? count : row, row), 1, 20)
  const [recentShown, inspireShown] = [shown(recentCount), shown(inspireCount)]
  const most = Math.max(recentShown, inspireShown)
  const gap = most > 1 ? clamp(Math.floor((rowW - most * width) / (most - 1)), LEAST_GAP, MOST_GAP) : LEAST_GAP
  const rowWithGap = fitting(gap)

  return {
    pagePt,
    pagePb: 8 + Math.min(Math.max(0, fillH - (recentH + inspireH)), 24),
    createTop,
    titleGap,
    bandGap: bandGapFor(thumbs),
    featureMinH,
    fillH,
    inspireThumbW: width,
    inspireThumbH: inspireH,
    inspireGap: gap,
    inspireCount: Math.min(inspireShown, rowWithGap),
    inspireRowMaxW: ROW_MAX_W,
    recentThumbW: width,
    recentThumbH: recentH,
    recentGap: gap,
    strip: { stripCount: Math.min(recentShown, rowWithGap), thumbW: width, thumbH: recentH },
  }
}
