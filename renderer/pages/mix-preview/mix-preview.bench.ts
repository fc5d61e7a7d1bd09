/*
 * Takes two timings from a running application with a filled editor: how long a batch of variants
 * needs to appear, and how long frames last while its list scrolls. Each entry in measures starts
 * its own application through withEditor, which closes it again even when the work throws. The
 * functions given to page.evaluate run inside the page, so they can use nothing from the scope of
 * this module.
 */
import { openVariants } from '../../../e2e/road/films'
import { Application } from '../../../e2e/testing/application'
import { openFilledEditor } from '../../../e2e/testing/filled-editor'

const VARIANTS = 500
const OPENINGS = 5
const TIMELINE = { slots: 20, candidates: 3 }

/**
 * Sorts a copy and takes the value at the rounded-down position: five openings at 0.5 give
 * position 2, the middle one. An empty list, or a share of 1, gives NaN.
 */
const atShare = (numbers: readonly number[], share: number) =>
  numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length * share)] ?? Number.NaN

/** From the next click until films are listed that were not there before. */
const nextClickToCards = () =>
  new Promise<number>((resolve) => {
    // Holds the elements themselves, not their count, so a new list of the same length still
    // counts as new.
    const before = new Set(document.querySelectorAll('.variant-card'))
    const wait = (clickedAt: number) => {
      const isDrawn = [...document.querySelectorAll('.variant-card')].some((card) => !before.has(card))
      // Waits one more frame, so that the frame that brings the cards is part of the time.
      if (isDrawn) requestAnimationFrame(() => resolve(performance.now() - clickedAt))
      else requestAnimationFrame(() => wait(clickedAt))
    }
    // An event's timeStamp and performance.now() count from the same origin, so they can be
    // subtracted. Capturing on window hears the click before the button's own handlers run.
    window.addEventListener('click', ({ timeStamp }) => wait(timeStamp), { capture: true, once: true })
  })

async function openingTime(application: Application): Promise<number> {
  const { page } = application
  await page.getByRole('button', { name: '批量预览' }).first().click()
  await page.getByTestId('batch-preview-count').fill(String(VARIANTS))
  // Not awaited here: the promise settles only after the click below, so waiting for it first
  // would hang.
  const time = page.evaluate(nextClickToCards)
  await page.getByTestId('batch-preview-confirm').click()
  return time
}

async function showAll(): Promise<void> {
  while (!document.querySelector('[data-testid="mix-preview-end"]')) {
    document.querySelector<HTMLElement>('[data-testid="mix-preview-load-more"]:enabled')?.click()
    await new Promise(requestAnimationFrame)
  }
}

/** The lengths of all frames while the list goes by, a row in a few frames. */
async function frameTimes(): Promise<number[]> {
  const list = document.querySelector('[data-testid="local-preview-variants"]')
  if (!list) throw new Error('There is no list')
  const times: number[] = []
  const frame = () => new Promise<number>(requestAnimationFrame)
  let last = await frame()
  for (let top = 0; top < list.scrollHeight - list.clientHeight; top += 60) {
    list.scrollTop = top
    const now = await frame()
    times.push(now - last)
    last = now
  }
  return times
}

async function withEditor<Result>(work: (application: Application) => Promise<Result>): Promise<Result> {
  const application = await Application.start({ sample: true })
  try {
    application.page.setDefaultTimeout(20_000)
    await openFilledEditor(application, '换季修护精华', TIMELINE)
    return await work(application)
  } finally {
    await application.close()
  }
}

export const measures = [
  {
    name: 'variants-open-ms',
    unit: 'ms',
    run: () =>
      withEditor(async (application) => {
        const times: number[] = []
        for (let round = 0; round < OPENINGS; round++) {
          times.push(await openingTime(application))
          // The overlay has to be gone before the editor is opened again for the next round.
          await application.page.getByTestId('mix-compose-overlay').waitFor({ state: 'detached' })
          await application.page.getByText('混剪编辑').first().click()
        }
        return atShare(times, 0.5)
      }),
  },
  {
    name: 'variants-scroll-ms',
    unit: 'ms',
    run: () =>
      withEditor(async (application) => {
        const { page } = application
        await openVariants(page, VARIANTS)
        await page.evaluate(showAll)
        return atShare(await page.evaluate(frameTimes), 0.95)
      }),
  },
]
