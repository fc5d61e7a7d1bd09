// What the user waits for on a timeline of 100 slots and 2,000 clips, in the installed browser.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { build, preview } from 'vite'
import { findBrowser } from '../../platform/browsers.mjs'

const PAGE = 'renderer/timeline/testing/large-timeline.html'
const STEPS = 40

declare global {
  interface Window {
    openTimeline: () => void
    costs: number[]
  }
}

/** Builds the page as it ships, and gives it to the work in a window of its own. */
async function onPage<T>(work: (page: Page, url: string) => Promise<T>): Promise<T> {
  const outDir = mkdtempSync(path.join(tmpdir(), 'timeline-bench-'))
  const common = { root: process.cwd(), configFile: false, logLevel: 'error', publicDir: false } as const
  const rollupOptions = { input: path.resolve(PAGE) }
  await build({ ...common, build: { outDir, emptyOutDir: true, rollupOptions } })
  const server = await preview({ ...common, build: { outDir }, preview: { host: '127.0.0.1', port: 0 } })
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] })
  try {
    const page = await browser.newPage({ viewport: { width: 1600, height: 406 } })
    const address = server.httpServer.address()
    const port = typeof address === 'object' ? address?.port : undefined
    return await work(page, `http://127.0.0.1:${port}/${PAGE}`)
  } finally {
    await browser.close()
    await server.close()
    rmSync(outDir, { recursive: true, force: true })
  }
}

const median = (values: readonly number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1] ?? Number.NaN

const nextPicture = (page: Page) =>
  page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))))

/** From an event's arrival to the end of drawing, without the wait for the next picture. */
function watch(type: string): void {
  window.costs = []
  let arrival = 0
  let handling = 0
  const drawn = new MessageChannel()
  const isArriving = () => {
    arrival = performance.now()
    requestAnimationFrame(() => {
      const begin = performance.now() - handling
      drawn.port1.onmessage = () => window.costs.push(performance.now() - begin)
      drawn.port2.postMessage(0)
    })
  }
  const isHandled = () => {
    handling = performance.now() - arrival
  }
  addEventListener(type, isArriving, { capture: true, passive: true })
  addEventListener(type, isHandled, { passive: true })
}

/** The median cost of an event that is sent again and again. */
async function costOf(page: Page, type: string, send: (step: number) => Promise<void>): Promise<number> {
  await page.evaluate(watch, type)
  for (let step = 0; step < STEPS; step++) {
    await send(step)
    await nextPicture(page)
  }
  const costs = await page.evaluate(() => window.costs)
  if (costs.length < STEPS / 2) throw new Error(`Only ${costs.length} of ${STEPS} events were drawn`)
  return median(costs)
}

async function open(page: Page, url: string): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < 5; run++) {
    await page.goto(`${url}?wait`)
    const time = await page.evaluate(async () => {
      const start = performance.now()
      window.openTimeline()
      await new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
      return performance.now() - start
    })
    times.push(time)
  }
  return median(times)
}

async function drag(page: Page, url: string): Promise<number> {
  await page.goto(url)
  const clip = page.locator('.timeline-row[data-kind=text] .timeline-clip').nth(1)
  await clip.scrollIntoViewIfNeeded()
  const box = await clip.boundingBox()
  if (!box) throw new Error('There is no subtitle to drag')
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x + 10, y)
  return costOf(page, 'pointermove', (step) => page.mouse.move(x + 10 + step * 5, y))
}

async function zoom(page: Page, url: string): Promise<number> {
  await page.goto(url)
  await page.mouse.move(900, 200)
  await page.keyboard.down('Control')
  return costOf(page, 'wheel', (step) => page.mouse.wheel(0, step % 20 < 10 ? 100 : -100))
}

export const measures = [
  { name: 'timeline-open-ms', unit: 'ms', run: () => onPage(open) },
  { name: 'timeline-drag-ms', unit: 'ms', run: () => onPage(drag) },
  { name: 'timeline-zoom-ms', unit: 'ms', run: () => onPage(zoom) },
]
