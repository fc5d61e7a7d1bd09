// What the user of the preview waits for, and what he sees and hears of cuts, in the installed browser.
import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import type { Page } from 'playwright-core'
import { findProgram } from '../../e2e/testing/films'
import { openServedPage } from '../../e2e/testing/served-page'
import type { MeasuredPanel } from './testing/measured-panel'

const WIDTH = 1080
const HEIGHT = 1920
/**
 * The files' frame rate and the distance between their key pictures; the seek measure also turns
 * seconds into frame numbers with it.
 */
const FPS = 30
/**
 * The seek measure expects the timeline to take these files in turn, so the clip at index 6 shows
 * clip1.mp4 again.
 */
const FILES = 6

const folder = mkdtempSync(path.join(tmpdir(), 'playback-bench-'))
// An exit handler can do synchronous work only, hence rmSync; it also runs when a measure has
// failed.
process.once('exit', () => rmSync(folder, { recursive: true, force: true }))

/**
 * Blocks until ffmpeg ends and throws when it reports an error, so no measure goes on with half a
 * set of files.
 */
const make = (name: string, ...args: string[]) =>
  execFileSync(findProgram('ffmpeg'), ['-v', 'error', '-y', ...args, path.join(folder, name)])
const tone = (hertz: number, seconds: number) => ['-f', 'lavfi', '-i', `sine=f=${hertz}:d=${seconds}`]

/**
 * Set after the last file only: if ffmpeg fails halfway, the next measure makes them all again,
 * and -y lets it overwrite.
 */
let areMade = false
function makeFiles(): void {
  if (areMade) return
  for (let clip = 1; clip <= FILES; clip++) {
    const picture = ['-f', 'lavfi', '-i', `testsrc2=s=${WIDTH}x${HEIGHT}:r=${FPS}:d=10`, ...tone(200 + clip * 100, 10)]
    const look = ['-vf', 'noise=alls=6:allf=t', '-pix_fmt', 'yuv420p', '-movflags', '+faststart']
    // A key picture each second, as the application's own clips have.
    const code = ['-c:v', 'libx264', '-preset', 'veryfast', '-crf', '23', '-g', String(FPS), '-c:a', 'aac']
    make(`clip${clip}.mp4`, ...picture, ...look, ...code)
    make(`voice${clip}.mp3`, ...tone(300 + clip * 50, 8))
  }
  // Longer than the longest timeline measured here, the 30 seconds of the seek measure.
  make('music.mp3', ...tone(150, 60))
  areMade = true
}

type Timeline = Parameters<MeasuredPanel['open']>[0]

/**
 * Gives each measure a page of its own and closes it even when the work throws. The files are made
 * before the page opens, so encoding takes no time from a measure.
 */
async function onPanel(work: (page: Page) => Promise<number>): Promise<number> {
  makeFiles()
  const { page, close } = await openServedPage('renderer/playback/testing/measured-panel.html', folder, {
    ...{ width: 640, height: 560 },
  })
  try {
    return await work(page)
  } finally {
    await close()
  }
}

async function open(page: Page, timeline: Timeline): Promise<void> {
  await page.evaluate((content) => window.measuredPanel.open(content), timeline)
  // A fixed wait, which keeps the loading of the timeline out of the numbers.
  await page.waitForTimeout(2500)
}

const sorted = (values: readonly number[]) => values.toSorted((a, b) => a - b)
/**
 * The value below which that part of the values lies: for 11 values and 0.5 the index is
 * floor(5.5) = 5, the median. No values give NaN.
 */
const share = (values: readonly number[], part: number) =>
  sorted(values)[Math.floor(values.length * part)] ?? Number.NaN

/** From the press on Space to the first picture that moves. */
async function start(page: Page): Promise<number> {
  await open(page, { clips: 4, seconds: 3 })
  const times: number[] = []
  for (let round = 0; round < 11; round++) {
    // Pictures already drawn are counted first, so the entry at this index is the first one that
    // the press brings.
    const known = await page.evaluate(() => window.measuredPanel.pictures.length)
    await page.keyboard.press('Space')
    await page.waitForTimeout(700)
    times.push(
      await page.evaluate((count) => {
        const { pictures, pressedAt } = window.measuredPanel
        return (pictures[count]?.at ?? Number.NaN) - pressedAt
      }, known),
    )
    // Pauses again. Eleven rounds of about 0.7 seconds play some 7.7 of the 12 seconds, so the
    // film does not reach its end.
    await page.keyboard.press('Space')
    await page.waitForTimeout(500)
  }
  return share(times, 0.5)
}

/** The longest time that one picture stood at one of ten cuts. */
async function standstill(page: Page, timeline: Omit<Timeline, 'clips' | 'seconds'>): Promise<number> {
  await open(page, { clips: 11, seconds: 1.5, ...timeline })
  const known = await page.evaluate(() => window.measuredPanel.pictures.length)
  await page.keyboard.press('Space')
  // Eleven clips of 1.5 seconds: the whole timeline plays, with its ten cuts.
  await page.waitForTimeout(11 * 1500)
  return page.evaluate((count) => {
    const pictures = window.measuredPanel.pictures.slice(count)
    const atCuts = pictures.flatMap(({ at, clip }, index) => {
      const [before, next] = [pictures[index - 1], pictures[index + 1]]
      // Counts the last picture before a cut and the first one after it. With pictures at 0 and 33
      // of one clip and at 120 and 153 of the next, the one at 33 stood for 87 ms and the one at
      // 120 for 33, so 87 is the result. The first and last pictures lack a neighbour and are left
      // out.
      const isAtCut = next && before && (next.clip !== clip || clip !== before.clip)
      return isAtCut ? [next.at - at] : []
    })
    return Math.max(...atCuts)
  }, known)
}

async function cuts(page: Page): Promise<number> {
  const plain = await standstill(page, {})
  const speeds = await standstill(page, { speeds: [1, 0.5, 1.5, 2] })
  const transitions = await standstill(page, { transitionSeconds: 0.5 })
  // The worst of the three timelines counts, so a gain in one cannot hide a loss in another.
  return Math.max(plain, speeds, transitions)
}

async function sync(page: Page): Promise<number> {
  await open(page, { clips: 6, seconds: 3.4 })
  await page.keyboard.press('Space')
  // Nearly the whole timeline, which lasts 6 × 3.4 = 20.4 seconds.
  await page.waitForTimeout(20_000)
  const distances = await page.evaluate(() => window.measuredPanel.voiceDistances.map((seconds) => Math.abs(seconds)))
  // Distances may lie on either side of zero, so their sizes are compared; 95 in 100 lie below the
  // result, turned from seconds into milliseconds.
  return share(distances, 0.95) * 1000
}

/** From a click on the seek bar, where the pointer rested, to that picture. */
async function seek(page: Page): Promise<number> {
  const seconds = 3
  const clips = 10
  await open(page, { clips, seconds })
  const bar = await page.getByRole('slider').boundingBox()
  if (!bar) throw new Error('There is no seek bar')
  // Listens in the capture phase, ahead of the bar's own handlers, and takes the time of the event
  // itself, so slow handlers count towards the wait.
  await page.evaluate(() =>
    addEventListener(
      'pointerdown',
      ({ timeStamp }) => Object.assign(window.measuredPanel, { pressedAt: timeStamp }),
      true,
    ),
  )
  const times: number[] = []
  for (let round = 1; round <= 15; round++) {
    // Steps of 0.259, wrapped at 1, scatter the clicks over the bar. The time below is worked out
    // from the rounded pixel, since that is where the click lands.
    const x = Math.round(bar.x + bar.width * ((round * 0.259) % 1))
    const time = Math.round(((x - bar.x) / bar.width) * clips * seconds * FPS) / FPS
    // The small addend keeps a time on a clip's edge in the later clip despite rounding errors.
    const index = Math.floor(time / seconds + 0.0001)
    // Round 1, leaving the pixel rounding aside: 0.259 × 30 s snaps to frame 233, or 7.767 s. That
    // is index 2, so clip3.mp4, whose source starts at 2 s: (2 + 7.767 - 6) × 30 gives frame 113.
    const wanted = {
      clip: `clip${1 + (index % FILES)}.mp4`,
      frame: Math.round(((index % 3) + time - index * seconds) * FPS),
    }
    await page.mouse.move(x, bar.y + bar.height / 2)
    await page.waitForTimeout(300)
    await page.mouse.down()
    await page.mouse.up()
    const shown = await page.waitForFunction(({ clip, frame }) => {
      const { pictures, pressedAt } = window.measuredPanel
      const last = pictures.at(-1)
      // A picture one frame off is accepted. If hovering has already brought it, the difference is
      // not positive and 0.01 stands in, because a 0 would count as false and the wait would go
      // on.
      return last?.clip === clip && Math.abs(last.frame - frame) < 2 && Math.max(0.01, last.at - pressedAt)
    }, wanted)
    times.push(Number(await shown.jsonValue()))
    await page.waitForTimeout(500)
  }
  return share(times, 0.5)
}

export const measures = [
  { name: 'play-start-ms', unit: 'ms', run: () => onPanel(start) },
  { name: 'play-cut-ms', unit: 'ms', run: () => onPanel(cuts) },
  { name: 'play-sync-ms', unit: 'ms', run: () => onPanel(sync) },
  { name: 'player-seek-ms', unit: 'ms', run: () => onPanel(seek) },
]
