/*
 * Measures how long a typed letter takes to appear in a long script. A started application is
 * logged in and its script filled up to 60 shots, then 60 keys go into a line in the middle, and
 * the median of their times is the result.
 */
import type { Page } from 'playwright-core'
import { logIn } from '../../../e2e/road/road'
import { Application } from '../../../e2e/testing/application'

const ROWS = 60
const KEYS = 60

const median = (numbers: number[]) => numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)] ?? Number.NaN

/** From every key pressed in the window to the frame that shows its letter. */
function watchKeys(): void {
  const times: number[] = []
  // The function runs inside the page and cannot reach variables of this module, so the times are
  // left on window, where a later evaluate picks them up.
  Object.assign(window, { keyTimes: times })
  let pressedAt = 0
  window.addEventListener('keydown', ({ timeStamp }) => (pressedAt = timeStamp), { capture: true })
  window.addEventListener('input', () => {
    // Copied at once, as the next key may overwrite pressedAt before the frame comes. The frame
    // callback runs before painting, and the message posted from it is handled afterwards.
    const from = pressedAt
    requestAnimationFrame(() => {
      const { port1, port2 } = new MessageChannel()
      port1.onmessage = () => times.push(performance.now() - from)
      port2.postMessage(null)
    })
  })
}

/**
 * The reload can cut off the evaluate call that started it, hence the ignored rejection.
 */
async function openScript(page: Page): Promise<void> {
  await page
    .evaluate(() => {
      location.hash = 'ai-editor'
      location.reload()
    })
    .catch(() => {})
  const add = page.locator('[data-tresk-name="table-footer"]')
  const rows = page.locator('[data-tresk-name="shot"]')
  await add.waitFor()
  while ((await rows.count()) < ROWS) await add.click()
}

export const measures = [
  {
    name: 'ai-editor-key-ms',
    unit: 'ms',
    async run() {
      const application = await Application.start({ sample: true })
      try {
        const { page } = application
        await logIn(application)
        await application.backend.sampleFilled
        await openScript(page)
        await page
          .locator('[data-tresk-name="话术条目"]')
          .nth(ROWS / 2)
          .click()
        await page.evaluate(watchKeys)
        for (let key = 0; key < KEYS; key++) {
          await page.keyboard.press('a')
          await page.waitForTimeout(30)
        }
        return median(await page.evaluate(() => (window as unknown as { keyTimes: number[] }).keyTimes))
      } finally {
        await application.close()
      }
    },
  },
]
