import type { MaterialPayload } from '../../common/material'
import type { MixProject } from '../../common/records/mix-project'
import { cloudItemToMaterialPayload } from '../../renderer/library/material/cloud-item'
import { importMaterialsToSlot } from '../../renderer/model/commands/import-to-slot'
import { appendStoryboardSlot } from '../../renderer/model/commands/insert'
import { slotsOf } from '../../renderer/model/document/lookup'
import { createEmptyProject } from '../../renderer/model/new-project/remix-project'
import { storedTimeline } from '../../renderer/model/reader/stored-timeline'
import { logIn } from '../road/road'
import type { Application } from './application'

export interface Timeline {
  slots: number
  /** Videos that each slot chooses from. */
  candidates: number
}

function projectOf(videos: readonly MaterialPayload[], { slots, candidates }: Timeline): MixProject {
  let project = createEmptyProject()
  for (let index = 0; index < slots; index++) project = appendStoryboardSlot(project, `slot-${index}`)
  return slotsOf(project).reduce((current, slot, index) => {
    const first = index * candidates
    const chosen = Array.from(
      { length: candidates },
      (_, step) => videos[(first + step) % videos.length] as MaterialPayload,
    )
    return importMaterialsToSlot(current, '', chosen, slot.timelineStart, `clip-${index}`, first, slot.id).project
  }, project)
}

/** Answers the id of a new task of that name. The page that is open does not list it yet. */
export const makeTimelineTask = ({ page }: Application, title: string, project = createEmptyProject()) =>
  page.evaluate(
    async ({ title, editJson }) => {
      const projects = await window.cloud.materialProjects()
      const catalogId = (projects.ok ? projects.data[0]?.id : undefined) ?? 0
      const { taskId } = await window.remix.createBlankTask({ catalogId, title })
      await window.remix.saveEdit({ taskId, editJson })
      return taskId
    },
    { title, editJson: { ...storedTimeline(project) } },
  )

/** Logs in, and opens a task of that name in the editor; its timeline shows the sample's videos. */
export async function openFilledEditor(application: Application, title: string, timeline: Timeline): Promise<void> {
  const { page, backend } = application
  await logIn(application)
  await backend.sampleFilled
  const films = await page.evaluate(async () => {
    const order = { sortField: 'createTime', sortOrder: 'asc' } as const
    const answer = await window.cloud.allFiles({ mediaType: 'video', ...order, page: 1, size: 20 })
    if (!answer.ok) throw new Error(answer.error)
    return answer.data.items
  })
  const videos = films.flatMap((film) => cloudItemToMaterialPayload(film) ?? [])
  await makeTimelineTask(application, title, projectOf(videos, timeline))
  await page.evaluate(() => location.reload()).catch(() => {})
  await openInEditor(application, title)
}

export async function openInEditor({ page }: Application, title: string): Promise<void> {
  const card = page.locator('.work-card', { hasText: title }).first()
  await card.hover()
  await card.getByRole('button', { name: '去专业混剪' }).click()
  // Asked any sooner, the editor says that it is not ready yet.
  await page.locator('.timeline-clip').first().waitFor()
}
