import { type RefObject, useLayoutEffect, useState } from 'react'
import { compactSize, type HomeLayoutSolution, solveHomeLayout } from './solve-home-layout'

/** Windows below these scroll, laid out for this height. */
const LEAST_WINDOW_W = 1440
const LEAST_HEIGHT = 1000
/** So many works stand in the row before the first measurement. */
const FIRST_STRIP_COUNT = 7
const SMALL_THUMB_W = 160
const PAGE_EDGES_W = 140

type Part = 'title' | 'bar' | 'features' | 'recent-head' | 'inspire-head' | 'inspire-strip'

interface CardCounts {
  inspireAvailable: number
  recentAvailable: number
}

const setStyle = ({ style }: HTMLElement, values: Record<`--${string}`, string>) => {
  for (const [name, value] of Object.entries(values))
    if (style.getPropertyValue(name) !== value) style.setProperty(name, value)
}

function outerHeight(element: HTMLElement | null): number {
  if (!element) return 0
  const { marginTop, marginBottom } = getComputedStyle(element)
  return element.offsetHeight + Number.parseFloat(marginTop) + Number.parseFloat(marginBottom)
}

/** What depends on the height alone; the other sizes are worked out from what these make of the page. */
const headSizes = (height: number) => ({
  '--home-title-size': `${compactSize(46, 35, height)}px`,
  '--home-search-h': `${compactSize(84, 64, height)}px`,
  '--home-block-header-gap': `${compactSize(10, 6, height)}px`,
  '--home-feature-gap': `${compactSize(12, 8, height)}px`,
})

const bodySizes = (solution: HomeLayoutSolution) => ({
  '--home-page-pb': `${solution.pagePb}px`,
  '--home-feature-min-h': `${solution.featureMinH}px`,
  '--home-inspire-thumb-w': `${solution.inspireThumbW}px`,
  '--home-inspire-thumb-h': `${solution.inspireThumbH}px`,
  '--home-inspire-gap': `${solution.inspireGap}px`,
  '--home-inspire-row-max-w': `${solution.inspireRowMaxW}px`,
  '--home-recent-thumb-h': `${solution.recentThumbH}px`,
  '--home-recent-strip-gap': `${solution.recentGap}px`,
  '--home-recent-card-max-w': `${solution.recentThumbW}px`,
  '--home-create-top-offset': `${solution.createTop}px`,
  '--home-create-title-gap': `${solution.titleGap}px`,
  '--home-tab-y-gap': `${solution.bandGap + 8}px`,
  '--home-section-gap': `${Math.max(8, solution.bandGap - 6)}px`,
})

/** Fits the page into its window; answers how many works stand in a row. Nothing is done while the page has no size. */
function fitPage(page: HTMLElement, { inspireAvailable, recentAvailable }: CardCounts): number | undefined {
  const width = page.clientWidth
  const height = page.parentElement?.clientHeight || page.clientHeight
  if (width <= 0 || height <= 0) return undefined
  const part = (name: Part) => page.querySelector<HTMLElement>(`[data-home-part="${name}"]`)
  const { innerWidth, innerHeight } = window
  const isNarrow = innerWidth < LEAST_WINDOW_W
  const mustScroll = isNarrow || height < LEAST_HEIGHT
  const designHeight = Math.max(height, LEAST_HEIGHT)

  const solve = (allowInspireWrap: boolean) => {
    setStyle(page, headSizes(designHeight))
    return solveHomeLayout({
      height: designHeight,
      windowHeight: innerHeight,
      windowWidth: innerWidth,
      contentW: (part('inspire-strip') ?? part('recent-head'))?.clientWidth ?? width - PAGE_EDGES_W,
      createFixed: [part('title'), part('bar'), part('features')].reduce((sum, at) => sum + (at?.offsetHeight ?? 0), 0),
      inspireHeaderH: outerHeight(part('inspire-head')),
      recentHeaderH: outerHeight(part('recent-head')),
      inspireCount: inspireAvailable,
      recentCount: recentAvailable,
      allowInspireWrap,
    })
  }
  let solution = solve(isNarrow)
  const needsRows = solution.inspireThumbW <= SMALL_THUMB_W && inspireAvailable > solution.inspireCount
  if (needsRows && !mustScroll) solution = solve(true)

  page.dataset.homeScroll = String(mustScroll || needsRows)
  setStyle(page, { '--home-page-pt': `${solution.pagePt}px`, ...bodySizes(solution) })
  // The works of the batch mix route are as large as those here.
  setStyle(document.documentElement, { '--app-recent-thumb-w': `${solution.recentThumbW}px` })
  return solution.strip.stripCount
}

/** Keeps the page fitted to its window. */
export function useHomeFitLayout(
  page: RefObject<HTMLElement | null>,
  { inspireAvailable, recentAvailable }: CardCounts,
): number {
  const [stripCount, setStripCount] = useState(FIRST_STRIP_COUNT)
  useLayoutEffect(() => {
    const element = page.current
    if (!element) return
    const measure = () => {
      const count = fitPage(element, { inspireAvailable, recentAvailable })
      if (count) setStripCount(count)
    }
    measure()
    let frame = 0
    const observer = new ResizeObserver(() => {
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(measure)
    })
    observer.observe(element)
    return () => {
      observer.disconnect()
      cancelAnimationFrame(frame)
    }
  }, [page, inspireAvailable, recentAvailable])
  return stripCount
}
