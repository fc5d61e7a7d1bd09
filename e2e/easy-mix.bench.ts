import type { Page } from 'playwright-core'
import { logIn } from './road/road'
import { Application } from './testing/application'

const LONG_SCRIPT = 80
const KEYS = 41
const VARIANTS = { shots: 30, voices: 4, count: 100 }
const ROUNDS = 5
const median = (numbers: number[]) => numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)] ?? Number.NaN

/** The sample work with so many shots and long lines, and with a material for each of them. */
async function openLongScript({ page }: Application, shots: number): Promise<void> {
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
    const order = { sortField: 'createTime', sortOrder: 'asc' } as const
    const answer = await window.cloud.allFiles({ mediaType: 'video', ...order, page: 1, size: 20 })
    const videos = answer.ok ? answer.data.items : []
    const entries = rewriteShots.map(({ shotId }, index) => {
      const video = videos[index % videos.length]
      return [shotId, [{ id: String(video?.id), source: 'cloud', name: video?.name, durationSeconds: 4 }]]
    })
    await window.remix.saveEasyMix({ taskId, easyMixJson: { videosByShot: Object.fromEntries(entries) } })
  }, shots)
  const work = page.locator('.work-card').first()
  await work.hover()
  await work.getByRole('button', { name: '去一键混剪' }).click()
  await page.getByTestId(`easy-mix-shot-row-${shots - 1}`).waitFor({ state: 'attached' })
}

declare global {
  interface Window {
    keyTime?: Promise<number>
    /** When the length of the last voice was known. */
    lastMeasured?: number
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

function watchMeasuring(): void {
  window.Audio = class extends Audio {
    constructor() {
      super()
      this.addEventListener('loadedmetadata', () => {
        window.lastMeasured = performance.now()
      })
    }
  }
}

/** From the last measured voice until the new variants are drawn. */
const variantsAfterVoices = () =>
  new Promise<number>((resolve) => {
    const wait = () => {
      const isDrawn = document.querySelector('[data-testid="easy-mix-preview-pick-1"]')
      requestAnimationFrame(isDrawn ? () => resolve(performance.now() - (window.lastMeasured ?? 0)) : wait)
    }
    // Those of the round before go with the click.
    window.addEventListener('click', () => setTimeout(wait, 50), { capture: true, once: true })
  })

async function chooseVoices(page: Page): Promise<void> {
  await page.getByTestId('easy-mix-step-tab-2').click()
  const add = page.getByRole('button', { name: '添加' })
  for (let voice = 0; voice < VARIANTS.voices; voice++) await add.first().click()
  await page.getByTestId('easy-mix-step-tab-3').click()
  await page.getByRole('spinbutton', { name: '预期生成条数' }).fill(String(VARIANTS.count))
}

export const measures = [
  {
    name: 'easy-variants-ms',
    unit: 'ms',
    async run() {
      const application = await Application.start({ sample: true, pace: 0.1 })
      try {
        const { page, backend } = application
        await logIn(application)
        await backend.sampleFilled
        await openLongScript(application, VARIANTS.shots)
        await chooseVoices(page)
        await page.evaluate(watchMeasuring)
        const times: number[] = []
        for (let round = 0; round < ROUNDS; round++) {
          const time = page.evaluate(variantsAfterVoices)
          await page.getByTestId('easy-mix-page-export').click()
          times.push(await time)
        }
        return median(times)
      } finally {
        await application.close()
      }
    },
  },
  {
    name: 'script-key-ms',
    unit: 'ms',
    async run() {
      const application = await Application.start({ sample: true })
      try {
        const { page, backend } = application
        await logIn(application)
        await backend.sampleFilled
        await openLongScript(application, LONG_SCRIPT)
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
