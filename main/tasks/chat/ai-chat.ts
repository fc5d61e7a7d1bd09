// The assistant of the script editor: plain questions, and shots rewritten in several versions.

import { defaultError } from '../../../common/errors'
import { clamp } from '../../../common/numbers'
import type { AiChatReply, AiChatRequest, ShotReply } from '../../../common/records/remix'
import { assertTexts } from '../../core/moderation'
import { allInPool } from '../../core/waiting'
import { type ChatMessage, completeChat } from '../script/chat-completion'
import { type ModelService, readLocalSecrets, requireService } from '../script/local-secrets'
import { type AskedShot, readNumberedLines, readRewrite } from './rewrite-reply'

const CHAT_HISTORY = 6
const REWRITE_HISTORY = 4
const BATCH_SIZE = 3
const BATCHES_AT_ONCE = 3
const ATTEMPTS = 2
const [DEFAULT_COUNT, MOST] = [5, 20]
const ASKED_COUNT = /(\d+)\s*[\]】]?\s*条/
const ASSISTANT = '你是短视频脚本助手，用简体中文简洁、具体地回答。'

export async function sendAiChat(request: AiChatRequest): Promise<AiChatReply> {
  const userText = (request?.userText ?? '').trim()
  if (!userText) throw defaultError('请输入仿写要求')
  const shots = request.shots ?? []
  const history = (request.history ?? [])
    .slice(-CHAT_HISTORY)
    .map(({ role, content }): ChatMessage => ({ role: role === 'assistant' ? role : 'user', content: String(content) }))
  const texts = {
    userText,
    history: history.map(({ content }) => content).join('\n'),
    shots: shots.flatMap(({ talk, sceneDesc }) => [talk, sceneDesc ?? '']).join('\n'),
  }
  await assertTexts(
    'ai.chat',
    Object.entries(texts).map(([dataId, text]) => ({ dataId, text })),
  )

  const askedCount = ASKED_COUNT.exec(userText)?.[1]
  const isRewrite = userText.includes('仿写') || askedCount !== undefined
  if (isRewrite && !shots.length) throw defaultError('请至少选择一个参与仿写的分镜')
  const llm = requireService(await readLocalSecrets(), 'llm')
  if (isRewrite) {
    const count = clamp(Number(askedCount ?? DEFAULT_COUNT), 1, MOST)
    return rewrite({ llm, userText, count }, shots, history.slice(-REWRITE_HISTORY))
  }
  const messages = [{ role: 'system', content: ASSISTANT }, ...history, { role: 'user', content: userText }]
  return { content: await completeChat(llm, messages), shots: [], n: 0 }
}

interface Order {
  llm: ModelService
  userText: string
  count: number
  signal?: AbortSignal
}
interface Batch {
  replies: ShotReply[]
  content: string
}

async function rewrite(order: Order, shots: AskedShot[], history: ChatMessage[]): Promise<AiChatReply> {
  const batches = Array.from({ length: Math.ceil(shots.length / BATCH_SIZE) }, (_, index) =>
    shots.slice(index * BATCH_SIZE, (index + 1) * BATCH_SIZE),
  )
  const written = await allInPool(batches, BATCHES_AT_ONCE, (batch, index, signal) =>
    rewriteBatch({ ...order, signal }, batch, index + 1, index ? [] : history),
  )
  return {
    content: written.at(-1)?.content ?? '',
    shots: written.flatMap(({ replies }) => replies),
    n: order.count,
  }
}

async function rewriteBatch(order: Order, shots: AskedShot[], number: number, history: ChatMessage[]): Promise<Batch> {
  const { llm, count, signal } = order
  const messages = [...history, { role: 'user', content: promptFor(order, shots) }]
  let reason = ''
  let content = ''
  for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
    const reminder = reason && {
      role: 'user',
      content: `上次的输出不符合要求：${reason}。请严格按约定的 JSON 重新输出。`,
    }
    content = await completeChat(llm, reminder ? [...messages, reminder] : messages, signal)
    const replies = readRewrite(content, shots, count)
    if (typeof replies !== 'string') return { replies, content }
    reason = replies
  }
  const replies = readNumberedLines(content, shots, count)
  if (typeof replies !== 'string') return { replies, content }
  throw defaultError(`AI 仿写第 ${number} 批输出格式校验失败（${reason}），且无法降级解析`)
}

function promptFor({ userText, count }: Order, shots: AskedShot[]): string {
  const sources = shots.map(({ name, talk, sceneDesc }) => ({ name, 原文: talk, 画面: sceneDesc || undefined }))
  return [
    `你是短视频口播文案专家。请按用户要求仿写下列每个分镜的口播，每个分镜写 ${count} 条互不重复的版本。`,
    '保持原文的结构、语气和信息点；用户没有另外要求时，字数与原文接近。',
    `用户要求：${userText}`,
    `分镜：${JSON.stringify(sources)}`,
    `只输出 JSON，格式为 {"shots":[{"name":"分镜名","lines":["第一条","第二条"]}]}，name 与输入一致，lines 恰好 ${count} 条。`,
  ].join('\n')
}
