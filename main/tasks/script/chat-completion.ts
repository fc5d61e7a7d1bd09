// One question to a service that speaks the common chat-completions protocol.
import { AppError, defaultError } from '../../../common/errors'
import { reasonOf } from '../../core/failures'
import { textOf } from '../../core/response-text'
import { isWebAddress } from '../../media/download'
import type { ModelService } from './local-secrets'

const LIMIT_MS = 180_000
const SHOWN_REPLY_CHARS = 300

export type Content =
  string | ({ type: 'text'; text: string } | { type: 'input_audio'; input_audio: { data: string; format: string } })[]
export interface ChatMessage {
  role: string
  content: Content
}
interface Completion {
  choices?: { message?: { content?: unknown } }[]
}

/** Answers the model's text. */
export async function completeChat(
  { baseUrl, apiKey, model }: ModelService,
  messages: ChatMessage[],
  signal?: AbortSignal,
): Promise<string> {
  const url = `${baseUrl.replace(/\/+$/, '')}/chat/completions`
  if (!isWebAddress(url)) throw defaultError('LLM 地址无效（只支持 http/https）')
  const limit = AbortSignal.timeout(LIMIT_MS)
  try {
    const response = await fetch(url, {
      method: 'POST',
      headers: { authorization: `Bearer ${apiKey}`, 'content-type': 'application/json' },
      body: JSON.stringify({ model, messages }),
      signal: signal ? AbortSignal.any([signal, limit]) : limit,
    })
    const text = await textOf(response)
    // Some services repeat the key that they refuse.
    const shown = text.replaceAll(apiKey, '***').slice(0, SHOWN_REPLY_CHARS)
    if (!response.ok) throw defaultError(`LLM HTTP ${response.status}：${shown}`)
    return readAnswer(text)
  } catch (failure) {
    signal?.throwIfAborted()
    if (limit.aborted) throw defaultError('AI 服务响应超时，请稍后重试')
    throw failure instanceof AppError ? failure : defaultError(reasonOf(failure))
  }
}

function readAnswer(text: string): string {
  let completion: Completion | undefined
  try {
    completion = JSON.parse(text)
  } catch {}
  const content = completion?.choices?.[0]?.message?.content
  if (typeof content !== 'string') throw defaultError('AI 服务返回了无法识别的内容')
  return content.trim()
}

/** The JSON in a model's answer, which often wraps it in a fence or a sentence; undefined without one. */
export function jsonInAnswer(answer: string): unknown {
  const start = answer.search(/[[{]/)
  const end = Math.max(answer.lastIndexOf('}'), answer.lastIndexOf(']'))
  try {
    return start < 0 ? undefined : JSON.parse(answer.slice(start, end + 1))
  } catch {
    return undefined
  }
}
