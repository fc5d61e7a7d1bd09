import { setTimeout as wait } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import type { MaterialPayload } from '../../../common/material'
import type { MixProject } from '../../../common/records/mix-project'
import { logIn } from '../../../e2e/road/road'
import { Application } from '../../../e2e/testing/application'
import { MIX_EDIT_TAB_OPEN_GAP_MS } from '../../app/navigation'
import { cloudItemToMaterialPayload } from '../../library/material/cloud-item'
import { importMaterialsToSlot } from '../../model/commands/import-to-slot'
import { appendStoryboardSlot } from '../../model/commands/insert'
import { slotsOf } from '../../model/document/lookup'
import { createEmptyProject } from '../../model/new-project/remix-project'
import { storedTimeline } from '../../model/reader/stored-timeline'

const SLOTS = 20
const OPENINGS = 5
const MOVEMENTS = 40
/** A measure that hangs must not hold up the others. */
const LIMIT_MS = 180_000

const median = (numbers: number[]) => numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)] ?? Number.NaN

async function driveVideos(page: Page): Promise<MaterialPayload[]> {
  const answer = await page.evaluate(() =>
    window.cloud.allFiles({ mediaType: 'video', sortField: 'createTime', sortOrder: 'asc', page: 1, size: 20 }),
  )
  if (!answer.ok) throw new Error(answer.error)
  return answer.data.items.flatMap((item) => cloudItemToMaterialPayload(item) ?? [])
}

/** Two candidates for each of the slots. */
function filledProject(videos: readonly MaterialPayload[]): MixProject {
  let project = createEmptyProject()
  for (let index = 0; index < SLOTS; index++) project = appendStoryboardSlot(project, `slot-${index}`)
  return slotsOf(project).reduce((current, slot, index) => {
    const chosen = [0, 1].map((step) => videos[(2 * index + step) % videos.length] as MaterialPayload)
    const prefix = `clip-${index}`
    return importMaterialsToSlot(current, '', chosen, slot.timelineStart, prefix, 2 * index, slot.id).project
  }, project)
}

async function addTasks({ page, backend }: Application): Promise<void> {
  await backend.sampleFilled
  const project = filledProject(await driveVideos(page))
  await page.evaluate(
    async ([editJson, count]) => {
      const projects = await window.cloud.materialProjects()
      const catalogId = (projects.ok ? projects.data[0]?.id : undefined) ?? 0
      for (let number = 1; number <= count; number++) {
        const { taskId } = await window.remix.createBlankTask({ catalogId, title: `换季修护精华 ${number}` })
        await window.remix.saveEdit({ taskId, editJson })
      }
    },
    [{ ...storedTimeline(project) }, OPENINGS] as const,
  )
  await page.evaluate(() => location.reload()).catch(() => {})
}

/** From the next click until the timeline is drawn and nothing lies before it. */
const nextClickToEditor = () =>
  new Promise<number>((resolve) => {
    const wait = (clickedAt: number) => {
      const editor = [...document.querySelectorAll('[data-testid="mix-edit-page"]')].find(
        (page) => !page.closest('[hidden]') && page.querySelector('[data-clip-id]'),
      )
      const isBlocked = editor?.querySelector('.mix-edit-page-loading:not(.pointer-events-none)')
      if (editor && !isBlocked) resolve(performance.now() - clickedAt)
      else requestAnimationFrame(() => wait(clickedAt))
    }
    window.addEventListener('click', ({ timeStamp }) => wait(timeStamp), { capture: true, once: true })
  })

async function openTask(page: Page, number: number): Promise<number> {
  // There are tabs as soon as an editor is open.
  if (number > 1) await page.getByTestId('editor-page-nav-tab-home').locator('visible=true').first().click()
  const card = page.locator('.work-card', { hasText: `换季修护精华 ${number}` }).first()
  await card.hover()
  // Asked any sooner, the window opens no second editor.
  if (number > 1) await wait(MIX_EDIT_TAB_OPEN_GAP_MS)
  const time = page.evaluate(nextClickToEditor)
  await card.getByRole('button', { name: '去专业混剪' }).click()
  return time
}

/** From each movement of the slider to the frame in which the preview drew its picture anew. */
async function sliderTimes(movements: number): Promise<number[]> {
  const slider = [
    ...document.querySelectorAll<HTMLInputElement>('[data-testid="mix-video-transform-scale"] input'),
  ].find((input) => input.type === 'range' && !input.closest('[hidden]'))
  if (!slider) throw new Error('There is no slider')
  const brush = CanvasRenderingContext2D.prototype
  const draw = brush.drawImage
  let onDrawn = () => {}
  brush.drawImage = function (...args: unknown[]) {
    onDrawn()
    return Reflect.apply(draw, this, args)
  }
  const frame = () =>
    new Promise<void>((resolve) =>
      requestAnimationFrame(() => {
        const { port1, port2 } = new MessageChannel()
        port1.onmessage = () => resolve()
        port2.postMessage(null)
      }),
    )
  const setValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set
  const times: number[] = []
  for (let movement = 1; movement <= movements; movement++) {
    await frame()
    const drawn = new Promise<void>((resolve) => {
      onDrawn = resolve
    })
    const movedAt = performance.now()
    setValue?.call(slider, String(100 + movement))
    slider.dispatchEvent(new Event('input', { bubbles: true }))
    await drawn
    await frame()
    times.push(performance.now() - movedAt)
  }
  brush.drawImage = draw
  return times
}

async function withTasks<Result>(work: (page: Page) => Promise<Result>): Promise<Result> {
  const application = await Application.start({ sample: true })
  const measured = async () => {
    await logIn(application)
    await addTasks(application)
    return work(application.page)
  }
  const done = new AbortController()
  const late = async () => {
    await wait(LIMIT_MS, undefined, { signal: done.signal })
    throw new Error(`Not done after ${LIMIT_MS / 1000} s`)
  }
  try {
    return await Promise.race([measured(), late()])
  } finally {
    done.abort()
    await application.close()
  }
}

export const measures = [
  {
    name: 'mix-edit-open-ms',
    unit: 'ms',
    run: () =>
      withTasks(async (page) => {
        const times: number[] = []
        for (let number = 1; number <= OPENINGS; number++) times.push(await openTask(page, number))
        return median(times)
      }),
  },
  {
    name: 'inspector-ms',
    unit: 'ms',
    run: () =>
      withTasks(async (page) => {
        await openTask(page, 1)
        await page.getByTestId('mix-preview-canvas').and(page.locator('[data-has-frame="true"]')).waitFor()
        await page.getByTestId('interactive-timeline-host').locator('[data-clip-id="clip-0-0"]').click()
        return median(await page.evaluate(sliderTimes, MOVEMENTS))
      }),
  },
]
