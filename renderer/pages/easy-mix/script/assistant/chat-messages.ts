// A conversation with the assistant, and where the window keeps it.
import type { AiTemplateRow } from '../../../../../common/records/remix'
import { translate } from '../../../../i18n/translate'
import { SCRIPT_CHAT_STORAGE_PREFIX } from '../../../../shell/page-model'

export interface ScriptTableRow extends AiTemplateRow {
  /** In rewrites: the shot that the lines are for. */
  shotId?: string
  shotName?: string
}

/** The form that it was made with, or a question of the user. */
export type TableSource = 'template' | 'rewrite' | 'question'

export interface ChatMessage {
  role: 'user' | 'assistant'
  text: string
  table?: ScriptTableRow[]
  source?: TableSource
}

export type Conversation = readonly ChatMessage[]

const keyOf = (taskId: number) => `${SCRIPT_CHAT_STORAGE_PREFIX}${taskId}`
const generatingKeyOf = (taskId: number) => `lumivast:script-ai-generating:${taskId}`

const isMessage = (value: unknown): value is ChatMessage =>
  typeof value === 'object' && value !== null && 'role' in value && 'text' in value

/** Missing when the text is no conversation. */
export function parseConversation(json: string): ChatMessage[] | undefined {
  try {
    const stored: unknown = JSON.parse(json)
    return Array.isArray(stored) && stored.every(isMessage) ? stored : undefined
  } catch {
    return undefined
  }
}

/** False once the tab of the task was closed. */
export function hasStoredChat(taskId: number): boolean {
  try {
    return sessionStorage.getItem(keyOf(taskId)) !== null
  } catch {
    return true
  }
}

export function readChatMessages(taskId: number): ChatMessage[] {
  try {
    return parseConversation(sessionStorage.getItem(keyOf(taskId)) ?? '') ?? []
  } catch {
    return []
  }
}

export function storeChatMessages(taskId: number, messages: Conversation): void {
  try {
    sessionStorage.setItem(keyOf(taskId), JSON.stringify(messages))
  } catch {
    // It lives as long as the window's memory.
  }
}

/** Tells whoever looks into the window's storage that an answer is under way. */
export function setScriptAiGenerating(taskId: number, isGenerating: boolean): void {
  try {
    if (isGenerating) sessionStorage.setItem(generatingKeyOf(taskId), '1')
    else sessionStorage.removeItem(generatingKeyOf(taskId))
  } catch {
    // Nobody can look then.
  }
}

const TITLE_LENGTH = 24
const PREVIEW_LENGTH = 70

/** Half an emoji at the end is left out. */
const cut = (text: string, length: number) => text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '')

export function chatTitle(messages: Conversation): string {
  const question = messages.find(({ role }) => role === 'user')?.text ?? ''
  return cut(question, TITLE_LENGTH) || translate('scriptAssistant.untitledChat')
}

/** Shots are stored under their Chinese names. */
const SHOT_NAME = /^分镜(\d+)$/

export function tableRowName({ shotName = '', scriptNo }: ScriptTableRow): string {
  const [, index] = SHOT_NAME.exec(shotName) ?? []
  if (index) return translate('batchRewrite.shotIndex', { index })
  return shotName || translate('scriptAssistant.rowName', { index: scriptNo })
}

/** The beginning of the first answer. */
export function chatPreview(messages: Conversation): string {
  const answer = messages.find(({ role }) => role === 'assistant')
  const text = answer?.table?.map((row) => `${tableRowName(row)}：${row.lines.join(' ')}`).join('；') ?? answer?.text
  return cut(text ?? '', PREVIEW_LENGTH) || translate('scriptAssistant.noReply')
}
