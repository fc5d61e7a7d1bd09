import { objects } from '../../../bridge/objects'
import { defaultError } from '../../../common/errors'
import type { RemixTask } from '../../../common/records/remix'
import { positiveId } from '../../cloud/ids'
import { postJson, requestJson } from '../../core/backend-client'
import { handle } from '../../core/channels'
import { assertTexts } from '../../core/moderation'
import { taskIdOf } from '../ids'
import { REMIX_API } from '../paths'
import { changedTask, getTask } from './task-documents'

const { remix } = objects
const done = { ok: true } as const

const putJson = <T>(path: string, body: object) => requestJson<T>(path, { method: 'PUT', body: JSON.stringify(body) })

function requireDocument(value: unknown, refusal: string): object {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) throw defaultError(refusal)
  return value
}

export function registerTasks(): void {
  handle(remix.createBlankTask, async (_page, task) => {
    positiveId(task?.catalogId, '请先选择项目')
    await assertTexts('remix.createBlank', [{ dataId: 'title', text: task.title }])
    return postJson(REMIX_API.newBlankTask, task)
  })
  handle(remix.renameTask, async (_page, request) => {
    const taskId = taskIdOf(request?.taskId)
    const title = String(request.title ?? '').trim()
    if (!title) throw defaultError('请输入名称')
    await assertTexts('remix.rename', [{ dataId: 'title', text: title }])
    await putJson(REMIX_API.title(taskId), { title })
    return done
  })
  registerDocuments()
  registerShots()
}

function registerDocuments(): void {
  handle(remix.getTask, (_page, taskId, options) => getTask(taskId, options))
  handle(remix.getEdit, async (_page, taskId, knownSavedAt) => {
    const { editJson = null } = await getTask(taskId)
    const savedAt = editJson?.savedAt
    return typeof savedAt === 'string' && knownSavedAt?.includes(savedAt) ? { savedAt } : editJson
  })
  handle(
    remix.getEasyMix,
    async (_page, taskId) => (await getTask(taskId, { includeEditJson: false })).easyMixJson ?? null,
  )
  handle(remix.saveEdit, (_page, request) => {
    const path = REMIX_API.edit(taskIdOf(request?.taskId))
    return putJson(path, { editJson: requireDocument(request.editJson, 'editJson 无效') })
  })
  handle(remix.saveEasyMix, (_page, request) => {
    const path = REMIX_API.easyMix(taskIdOf(request?.taskId))
    return putJson(path, { easyMixJson: requireDocument(request.easyMixJson, 'easyMixJson 无效') })
  })
}

function registerShots(): void {
  handle(remix.saveRewriteShots, async (_page, request) => {
    const taskId = taskIdOf(request?.taskId)
    const { rewriteShots, replaceMode } = request
    if (!Array.isArray(rewriteShots) || !rewriteShots.length) throw defaultError('分镜不能为空')
    const body = { rewriteShots, ...(replaceMode === true && { replaceMode }) }
    return { ok: true, detail: changedTask(await putJson<RemixTask>(REMIX_API.rewriteShots(taskId), body)) }
  })
  handle(remix.resetRewriteShotsFromAsr, async (_page, taskId) => ({
    ok: true,
    detail: changedTask(await postJson<RemixTask>(REMIX_API.resetRewriteShots(taskIdOf(taskId)))),
  }))
}
