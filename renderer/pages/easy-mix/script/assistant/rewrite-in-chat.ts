// Rewrites of shots that are shown in the chat first, and change no shot before they are imported.

import type { TaskShot } from '../../../../../common/records/remix'
import { isRecord } from '../../../../../common/values'
import { shotLabel } from '../../../../model/new-project/shots'
import { clampRewriteCount } from '../rewrite/rewrite-request'
import type { ScriptTableRow } from './chat-messages'
import { runAiTemplateJobs } from './template-job'

/**
 * The most shots in one request: 65 shots make requests of 30, 30 and 5.
 */
const BATCH_SIZE = 30
export const CHAT_REWRITE_LIMITS = { productName: 30, productIntro: 500, otherRequirements: 500 }

export interface ChatRewriteForm {
  rewriteForm: {
    count: number
    matchSourceLength: boolean
    productName: string
    productIntro: string
    otherRequirements: string
  }
  /** None stands for all. */
  selectedIds: string[]
}

export const chatRewriteFormKey = (taskId: number) => `lumivast:script-ai-rewrite-form:${taskId}`

/**
 * Accepts whatever was stored: a text field of another type becomes empty, matchSourceLength is on
 * only for a real true, and the count is clamped.
 */
export function readChatRewriteForm(stored: Record<string, unknown>, allIds: string[]): ChatRewriteForm {
  const fields = isRecord(stored.rewriteForm) ? stored.rewriteForm : {}
  const text = (value: unknown) => (typeof value === 'string' ? value : '')
  // Converted to strings, as the ids they are compared with are strings.
  const selectedIds = Array.isArray(stored.selectedIds) ? stored.selectedIds.map(String) : []
  // Ids of shots that are gone are dropped. If none is left, all shots are chosen.
  const known = selectedIds.filter((id) => allIds.includes(id))
  return {
    rewriteForm: {
      count: clampRewriteCount(fields.count),
      matchSourceLength: fields.matchSourceLength === true,
      productName: text(fields.productName),
      productIntro: text(fields.productIntro),
      otherRequirements: text(fields.otherRequirements),
    },
    selectedIds: known.length ? known : allIds,
  }
}

const STAND_INS = [
  '这款产品用起来效果很自然，日常使用也很方便。',
  '实际体验比预期更好，细节设计很贴心。',
  '不管是自己用还是送人，都很拿得出手。',
  '用了一段时间后，能明显感觉到它的优势。',
  '使用方法简单，新手也能很快上手。',
  '整体表现很稳定，值得认真考虑。',
]
const WITHOUT_SOURCE = [
  '所选分镜原文案为空：请直接根据商家名称、产品介绍和特色原创生成，不要因为缺少原文而少返回分镜。',
  '注意：不要在每个分镜里重复产品名称或商家名称；产品名称只作为背景信息，不要直接当成台词。',
  '每个分镜必须输出一句完整的口播文案，不能只输出产品名称或几个字；可用“它/这款/这个”等指代，分别从不同卖点、使用场景和效果切入。',
]

/** Parts of the introduction that can stand in for a text. */
const phrasesOf = (intro: string, name: string): string[] =>
  intro
    .split(/[，。；、,\n]/)
    .map((part) => part.trim())
    .filter((part) => part.length >= 4 && part !== name)

function chatRewriteRequest({ rewriteForm }: ChatRewriteForm, sources: readonly string[]) {
  const name = rewriteForm.productName.trim()
  const intro = rewriteForm.productIntro.trim()
  const wishes = rewriteForm.otherRequirements.trim()
  const phrases = phrasesOf(intro, name)
  // The stock sentences serve when the introduction has no part of four or more characters that
  // differs from the name. Empty texts are filled by their index, going round: with three phrases,
  // index 4 gets phrase 4 % 3 = 1.
  const standIns = phrases.length ? phrases : STAND_INS
  // Judged for each batch, before the gaps are filled. If all its texts are empty, the extra
  // instructions join the wishes; a single written text is enough to leave them out.
  const isOriginal = sources.every((text) => !text)
  return {
    templateName: '仿写',
    category: 'ecommerce',
    businessName: name,
    mainProduct: intro,
    features: isOriginal ? [wishes, ...WITHOUT_SOURCE].filter(Boolean).join('\n') : wishes,
    shotCount: Math.min(BATCH_SIZE, Math.max(1, sources.length)),
    lineCount: clampRewriteCount(rewriteForm.count),
    matchSourceLength: rewriteForm.matchSourceLength,
    sourceScripts: sources.map((text, index) => text || (standIns[index % standIns.length] ?? '')),
  }
}

/** One row for each shot, in their order. Empty when the signal was aborted. */
export async function rewriteShotsInChat(
  taskId: number,
  filled: ChatRewriteForm,
  shots: readonly TaskShot[],
  signal: AbortSignal,
): Promise<ScriptTableRow[]> {
  // The order of the chosen ids becomes the order of the rows. An id whose shot is missing keeps
  // its place and counts as having an empty text, so the places after it do not shift.
  const asked = filled.selectedIds.map((id) => ({ id, shot: shots.find(({ shotId }) => shotId === id) }))
  const batches = Array.from({ length: Math.ceil(asked.length / BATCH_SIZE) }, (_, number) =>
    asked.slice(number * BATCH_SIZE, (number + 1) * BATCH_SIZE),
  )
  const requests = batches.map((batch) =>
    chatRewriteRequest(
      filled,
      batch.map(({ shot }) => shot?.rewriteTexts.join('\n').trim() ?? ''),
    ),
  )
  // The answers have to come in the order of the requests, because their position picks the batch
  // below.
  const answers = await runAiTemplateJobs(taskId, requests, signal)
  const rows: ScriptTableRow[] = []
  for (const [number, written] of answers.entries())
    for (const [place, { lines, sceneDesc }] of written.entries()) {
      // A row belongs to the shot at the same place in the batch, whatever number the row carries.
      // A row beyond the end of the batch gets no shot id.
      const { id, shot } = batches[number]?.[place] ?? {}
      // Numbers run on over all batches. Line breaks inside a line are removed, and no more lines
      // are kept than the count asks for. A shot without a sort is named by its position: batch 1,
      // place 4 gives 1 * 30 + 4 + 1 = 35.
      rows.push({
        scriptNo: rows.length + 1,
        lines: lines.map((line) => line.replace(/[\r\n]/g, '')).slice(0, Math.max(1, filled.rewriteForm.count)),
        sceneDesc,
        shotId: id,
        shotName: shotLabel(shot?.sort ?? number * BATCH_SIZE + place + 1),
      })
    }
  return rows
}
