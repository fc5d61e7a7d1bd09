import type { Page } from 'playwright-core'
import { logIn } from './road/road'
import { Application } from './testing/application'

const SHOTS = 80
const KEYS = 41
const median = (numbers: number[]) => numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)] ?? Number.NaN

/** The sample work, with as many shots as a script may have and long lines. */
async function openLongScript({ page }: Application): Promise<void> {
  await page.evaluate(async (count) => {
    const { items } = await window.remix.listWorks({})
    const taskId = items[0]?.taskId ?? 0
    const [first] = (await window.remix.getTask(taskId)).rewriteShots ?? []
    const line = '早晚各两滴，按到发热再停，第二天上妆特别服帖，同事都来问我用了什么'
    const rewriteShots = Array.from({ length: count }, (_, index) => ({
      ...first,
      shotId: `shot-${index}`,
      sort: index + 1,
      rewriteTexts: [line, `${index}，${line}`],
    }))
    await window.remix.saveRewriteShots({ taskId, rewriteShots, replaceMode: true })
  }, SHOTS)
  const work = page.locator('.work-card').first()
  await work.hover()
  await work.getByRole('button', { name: '去一键混剪' }).click()
  await page.getByTestId(`easy-mix-shot-row-${SHOTS - 1}`).waitFor({ state: 'attached' })
}

declare global {
  interface Window {
    keyTime?: Promise<number>
  }
}

/** What the page does for the next key, until its letter is drawn. It rests between the key and the next frame. */
function timeNextKey(): void {
  window.keyTime = new Promise((resolve) => {
    let handling = Number.NaN
    const follow = ({ timeStamp }: Event) => {
      const written = () => {
        handling = performance.now() - timeStamp
      }
      window.addEventListener('input', () => queueMicrotask(written), { once: true })
      requestAnimationFrame(() => {
        const begun = performance.now()
        const { port1, port2 } = new MessageChannel()
        port1.onmessage = () => resolve(handling + performance.now() - begun)
        port2.postMessage(null)
      })
    }
    window.addEventListener('keydown', follow, { capture: true, once: true })
  })
}

async function keyTime(page: Page): Promise<number> {
  await page.evaluate(timeNextKey)
  await page.keyboard.press('a')
  return page.evaluate(() => window.keyTime ?? Number.NaN)
}

export const measures = [
  {
    name: 'script-key-ms',
    unit: 'ms',
    async run() {
      const application = await Application.start({ sample: true })
      try {
        const { page, backend } = application
        await logIn(application)
        await backend.sampleFilled
        await openLongScript(application)
        await page.getByTestId('easy-mix-shot-row-1').getByTestId('shot-script-line-0').click()
        const times: number[] = []
        for (let key = 0; key < KEYS; key++) times.push(await keyTime(page))
        return median(times)
      } finally {
        await application.close()
      }
    },
  },
]
