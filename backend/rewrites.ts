/*
 * Answers the routes for rewriting shots, script templates, the chat and its saved history. A
 * rewrite is stored as a row with status 0 and finished later: 1 is done, 2 failed, 3 cancelled.
 * The client then asks for that row, and the request waits for the status to leave 0. Async
 * templates work alike, but with a job object in service.templateJobs in place of a stored row.
 * The texts themselves come from copywriting.ts.
 */
import type { AiChatHistoryEntry, AiTemplateJob, RewriteRecord, StoredShot } from '../common/records/remix'
import { isRecord } from '../common/values'
import type { Input } from './base/input'
import { badArgument, missing, notNow } from './base/refusal'
import { type Call, type Family, members } from './base/routes'
import type { Service, TemplateWork } from './base/service'
import type { RemixTaskRow, RewriteRow } from './base/state'
import { ownTask } from './base/task-bin'
import { answer, rewrite, suggestFeatures, type TemplateWishes, writeTemplate } from './remix/copywriting'

const REWRITE_SECONDS = 2
const TEMPLATE_SECONDS = 2
/**
 * rewrite starts to repeat itself at the eleventh variant, so a higher limit would only add
 * copies.
 */
const MOST_VARIANTS = 10

const taskOf = (call: Call): RemixTaskRow => ownTask(call.service.state.remixTasks, call)
/**
 * An absent value becomes the least; others are rounded, then limited: between 1 and 10, 2.6 gives
 * 3 and 40 gives 10.
 */
const between = (value: number | undefined, least: number, most: number) =>
  Math.min(most, Math.max(least, Math.round(value ?? least)))

/**
 * A rewritten text that is not blank goes before the script text, so a new rewrite builds on an
 * earlier one where there is one.
 */
const lineOf = (shot: StoredShot) => shot.rewriteTexts?.find((text) => text.trim()) ?? shot.scriptText ?? ''

function finishRewrite(service: Service, row: RewriteRow): void {
  service.later(REWRITE_SECONDS, () => {
    const task = service.state.remixTasks.get(row.taskId)
    // The row may have been cancelled during the delay, and a late result must not overwrite that.
    if (!task || row.status !== 0) return
    try {
      service.state.rewrites.update(row, { status: 1, results: rewriteShots(task, row) })
    } catch (failure) {
      // Without this the row would stay at 0 and requests would go on waiting for it. The failure
      // is still passed on to later.
      service.state.rewrites.update(row, { status: 2 })
      throw failure
    }
  })
}

function rewriteShots(task: RemixTaskRow, { request }: RewriteRow): RewriteRow['results'] {
  const { count, productName, productIntro, shotIds, shotTexts } = request
  return shotIds.flatMap((shotId) => {
    const shot = task.shots.find((candidate) => candidate.shotId === shotId)
    // Text sent with the request wins, but only its first entry counts. An empty string is kept,
    // and rewrite then builds a line from the product.
    const line = shotTexts?.[shotId]?.[0] ?? (shot && lineOf(shot))
    // With neither a text nor a known shot the id is left out, so the results can be shorter than
    // shotIds.
    if (line === undefined) return []
    return { shotId, rewriteTexts: rewrite(line, count, { name: productName, intro: productIntro }) }
  })
}
export function resumeRewrites(service: Service): void {
  for (const row of service.state.rewrites.where(({ status }) => status === 0)) finishRewrite(service, row)
}

function startRewrite(call: Call) {
  const { service, input, user } = call
  const task = taskOf(call)
  const { shotTexts } = input.fields
  // The whole request is kept in the row, so that resumeRewrites can finish it without the call.
  const row = service.state.rewrites.add({
    enterpriseId: user.enterpriseId,
    taskId: task.id,
    status: 0,
    request: {
      count: between(input.number('count'), 1, MOST_VARIANTS),
      productName: input.required('productName', '产品名称不能为空'),
      productIntro: input.required('productIntro', '产品介绍不能为空'),
      otherRequirements: input.text('otherRequirements'),
      shotIds: input.texts('shotIds'),
      shotTexts: isRecord(shotTexts) ? (shotTexts as Record<string, string[]>) : undefined,
    },
    results: [],
    createTime: new Date().toISOString(),
  })
  finishRewrite(service, row)
  return { rewriteId: row.id }
}

function ownRewrite({ service, input, user }: Call): RewriteRow {
  const row = service.state.rewrites.get(input.id('rewriteId'))
  // A missing row and one of another enterprise give the same refusal.
  if (row?.enterpriseId !== user.enterpriseId) throw missing('仿写记录不存在')
  return row
}
const toRecord = ({ id, status, request, createTime }: RewriteRow): RewriteRecord => ({
  rewriteId: id,
  rewriteStatus: status,
  createTime,
  rewriteCount: request.count,
  productName: request.productName,
  productIntro: request.productIntro,
  otherRequirements: request.otherRequirements,
  selectedShotIds: request.shotIds,
})

const wishesOf = (input: Input): TemplateWishes => ({
  businessName: input.text('businessName'),
  mainProduct: input.text('mainProduct'),
  location: input.text('location'),
  audience: input.text('audience'),
  features: input.text('features'),
  keyword: input.text('keyword'),
  shotCount: between(input.number('shotCount'), 1, 30),
  lineCount: between(input.number('lineCount'), 1, MOST_VARIANTS),
  sourceScripts: input.texts('sourceScripts'),
})

async function templateJob({ service, input }: Call): Promise<AiTemplateJob> {
  const job = service.templateJobs.look(input.text('jobId'))
  if (!job) return { status: 'FAILED', message: '生成任务已失效，请重新生成' }
  // The rows are checked once more after the wait; if they are still absent, the client gets
  // RUNNING and can ask again.
  await service.settled(() => job.rows !== undefined)
  return job.rows ? { status: 'SUCCESS', data: job.rows } : { status: 'RUNNING' }
}

function saveChat(call: Call): AiChatHistoryEntry {
  const { service, input, user } = call
  const { chats } = service.state
  const taskId = taskOf(call).id
  const content = {
    title: input.text('title').slice(0, 200),
    messagesJson: input.text('messagesJson') || '[]',
    starred: input.flag('starred') ?? false,
  }
  const known = chats.get(input.number('id') ?? 0)
  // An id that belongs to another task is not refused: its entry stays untouched and a new one is
  // added.
  if (known && known.taskId === taskId) return chats.update(known, content)
  return chats.add({ ...content, enterpriseId: user.enterpriseId, taskId, createTime: new Date().toISOString() })
}

export const rewrites: Family = {
  'POST /api/remix/task/:taskId/rewrite': members(startRewrite),
  'GET /api/remix/task/:taskId/rewrites': members((call) => {
    const { id } = taskOf(call)
    return call.service.state.rewrites
      .where((row) => row.taskId === id)
      .sort((a, b) => b.id - a.id)
      .map(toRecord)
  }),
  'GET /api/remix/rewrite/:rewriteId': members(async (call) => {
    const row = ownRewrite(call)
    // This reads the status from the row fetched above, so it relies on update changing that same
    // object.
    await call.service.settled(() => row.status !== 0)
    return { ...toRecord(row), originalShots: row.results }
  }),
  'POST /api/remix/rewrite/:rewriteId/cancel': members((call) => {
    const row = ownRewrite(call)
    if (row.status === 1 || row.status === 2) throw notNow('仿写已结束，无法取消')
    call.service.state.rewrites.update(row, { status: 3 })
  }),
  'POST /api/remix/task/:taskId/rewrite-chat': members((call) => {
    // Unlike a rewrite by row, this answers at once for every shot of the task and stores nothing.
    // No product is passed, so no name is put in.
    const count = between(call.input.number('count'), 1, MOST_VARIANTS)
    return taskOf(call).shots.map((shot) => ({ shotId: shot.shotId, rewriteTexts: rewrite(lineOf(shot), count) }))
  }),

  'POST /api/remix/ai-chat': members(({ input }) => answer(input.required('question', '请输入问题'))),
  'POST /api/remix/ai-feature-suggestions': members(({ input }) =>
    suggestFeatures(input.text('businessName'), input.text('mainProduct')),
  ),
  'POST /api/remix/task/:taskId/ai-template': members((call) => {
    taskOf(call)
    return writeTemplate(wishesOf(call.input))
  }),
  'POST /api/remix/task/:taskId/ai-template/async': members((call) => {
    taskOf(call)
    // Shared by the timer and templateJobs: setting rows on this object is what ends the wait in
    // templateJob.
    const job: TemplateWork = {}
    const wishes = wishesOf(call.input)
    call.service.later(TEMPLATE_SECONDS, () => {
      job.rows = writeTemplate(wishes)
    })
    return call.service.templateJobs.issue(job)
  }),
  'GET /api/remix/ai-template/result/:jobId': members(templateJob),

  'GET /api/remix/task/:taskId/ai-chat/history': members((call) => {
    const { id } = taskOf(call)
    return call.service.state.chats.where((chat) => chat.taskId === id).sort((a, b) => b.id - a.id)
  }),
  'POST /api/remix/task/:taskId/ai-chat/history': members(saveChat),
  'DELETE /api/remix/task/:taskId/ai-chat/history/:id': members((call) => {
    const { chats } = call.service.state
    const chat = chats.get(call.input.id('id'))
    // This covers a chat that does not exist as well as one of another task.
    if (chat?.taskId !== taskOf(call).id) throw badArgument('对话记录不存在')
    chats.remove([chat])
  }),
}
