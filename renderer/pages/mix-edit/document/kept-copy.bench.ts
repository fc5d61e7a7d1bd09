import { Application } from '../../../../e2e/testing/application'
import { openFilledEditor } from '../../../../e2e/testing/filled-editor'

const TITLE = '换季修护精华'
const COPIES = 15

/** From the moment at which an edit's copy is due until the store has it: all that the page has to do for one. */
function watchCopies(): void {
  const times: number[] = []
  Object.assign(window, { copyTimes: times })
  let begunAt = 0
  const { setTimeout: later } = window
  window.setTimeout = ((run: () => void, delay?: number) =>
    later(() => {
      begunAt = performance.now()
      run()
    }, delay)) as typeof window.setTimeout
  const { put } = IDBObjectStore.prototype
  let copy: IDBTransaction
  IDBObjectStore.prototype.put = function (...record) {
    const request = put.apply(this, record)
    // The last record of a copy counts.
    if (copy === this.transaction) times.pop()
    copy = this.transaction
    times.push(performance.now() - begunAt)
    return request
  }
}

async function keptCopyMs(): Promise<number> {
  const application = await Application.start({ sample: true })
  try {
    const { page } = application
    page.setDefaultTimeout(60_000)
    await openFilledEditor(application, TITLE, { slots: 100, candidates: 20 })
    await page.locator('.mix-edit-page-loading').waitFor({ state: 'detached' })
    await page.evaluate(watchCopies)
    for (let copies = 1; copies <= COPIES; copies++) {
      await page.keyboard.press('Control+j')
      await page.waitForFunction(
        (count) => (window as unknown as { copyTimes: number[] }).copyTimes.length >= count,
        copies,
      )
    }
    const times = await page.evaluate(() => (window as unknown as { copyTimes: number[] }).copyTimes)
    return times.toSorted((a, b) => a - b)[times.length >> 1] ?? Number.NaN
  } finally {
    await application.close()
  }
}

export const measures = [{ name: 'kept-copy-ms', unit: 'ms', run: keptCopyMs }]
