// One conversation about the script of a task. It goes on without the panel that shows it. Knows no React.
import { extractErrorText } from '../../../../../common/errors'
import { translate } from '../../../../i18n/translate'
import { registerBeforeQuitHook } from '../../../../shell/before-quit'
import { Store } from '../../../../ui/store'
import { abortableSleep } from '../../../../voice/tts-retry'
import { saveChatToHistory } from './chat-history'
import {
  type ChatMessage,
  type Conversation,
  hasStoredChat,
  readChatMessages,
  type ScriptTableRow,
  setScriptAiGenerating,
  storeChatMessages,
  type TableSource,
} from './chat-messages'

const STORE_INTERVAL_MS = 300
const TEXT_PACE = { characters: 3, pauseMs: 16 }
const TABLE_PACE = { characters: 4, pauseMs: 12 }

export interface ScriptChatState {
  messages: Conversation
  /** A request is out, or its answer is being typed. */
  thinking: boolean
  streaming: boolean
  /** Typed, but not sent. */
  ask: string
}

export type ChatWork = (signal: AbortSignal) => Promise<void>

/** The conversation that each task shows. */
const shown = new Map<number, ScriptChat>()

export class ScriptChat extends Store<ScriptChatState> {
  #run?: AbortController
  #storedAt = 0
  #saved?: Conversation

  constructor(
    readonly taskId: number,
    messages: Conversation,
  ) {
    super({ messages, thinking: false, streaming: false, ask: '' })
  }

  get #isShown(): boolean {
    return shown.get(this.taskId) === this && hasStoredChat(this.taskId)
  }

  /** Supersedes what is still under way: that neither writes nor reports anything more. */
  async run(question: string, failed: (reason: string) => string, work: ChatWork): Promise<void> {
    this.#run?.abort()
    const run = new AbortController()
    this.#run = run
    if (this.#isShown) setScriptAiGenerating(this.taskId, true)
    this.set({ thinking: true, streaming: false })
    this.#add({ role: 'user', text: question })
    try {
      await work(run.signal)
    } catch (failure) {
      const reason = extractErrorText(failure) || translate('scriptAssistant.tryLater')
      if (!run.signal.aborted) this.#add({ role: 'assistant', text: failed(reason) })
    }
    if (this.#run === run) this.#rest()
  }

  cancel(): void {
    this.#run?.abort()
    this.#rest()
  }

  say(text: string): void {
    this.#add({ role: 'assistant', text })
  }

  async typeOutText(text: string, signal: AbortSignal): Promise<void> {
    let typed = ''
    this.#begin({ role: 'assistant', text: typed }, signal)
    for await (const part of inPace(text, TEXT_PACE, signal)) {
      typed += part
      this.#replaceLast({ role: 'assistant', text: typed })
    }
  }

  /** Rewrites have no scenes of their own. */
  async typeOutTable(rows: readonly ScriptTableRow[], source: TableSource, signal: AbortSignal): Promise<void> {
    const table = rows.map((row) => ({ ...row, lines: row.lines.map(() => ''), sceneDesc: '' }))
    const show = () => ({ role: 'assistant' as const, text: '', table: [...table], source })
    this.#begin(show(), signal)
    for (const [index, { lines, sceneDesc }] of rows.entries()) {
      const change = (fields: Partial<ScriptTableRow>) => {
        const row = table[index]
        if (row) table[index] = { ...row, ...fields }
        this.#replaceLast(show())
      }
      for (const [place, line] of lines.entries())
        for await (const part of inPace(line, TABLE_PACE, signal)) {
          const typed = table[index]?.lines ?? []
          change({ lines: typed.with(place, (typed[place] ?? '') + part) })
        }
      if (source === 'rewrite') continue
      for await (const part of inPace(sceneDesc, TABLE_PACE, signal))
        change({ sceneDesc: (table[index]?.sceneDesc ?? '') + part })
    }
  }

  /** For good: power may fail, and the window forgets when it closes. */
  async save(): Promise<void> {
    const { messages } = this.state
    if (messages === this.#saved) return
    this.#saved = messages
    const isSaved = await saveChatToHistory(this.taskId, messages)
    if (!isSaved && this.#saved === messages) this.#saved = undefined
  }

  /** What it holds was read from the history. */
  markSaved(): this {
    this.#saved = this.state.messages
    return this
  }

  store(): void {
    this.#storedAt = Date.now()
    if (this.#isShown) storeChatMessages(this.taskId, this.state.messages)
  }

  #begin(message: ChatMessage, signal: AbortSignal): void {
    if (signal.aborted) return
    this.#add(message)
    this.set({ streaming: true })
  }

  #add(message: ChatMessage): void {
    this.set({ messages: [...this.state.messages, message] })
    this.store()
  }

  #replaceLast(message: ChatMessage): void {
    this.set({ messages: this.state.messages.with(-1, message) })
    if (Date.now() - this.#storedAt >= STORE_INTERVAL_MS) this.store()
  }

  #rest(): void {
    this.#run = undefined
    if (this.#isShown) setScriptAiGenerating(this.taskId, false)
    this.set({ thinking: false, streaming: false })
    this.store()
    void this.save()
  }
}

/** A few characters at a time. Ends early when the signal is aborted. */
async function* inPace(text: string, { characters, pauseMs }: typeof TEXT_PACE, signal: AbortSignal) {
  const all = [...text]
  for (let start = 0; start < all.length; start += characters) {
    await abortableSleep(pauseMs, signal)
    if (signal.aborted) return
    yield all.slice(start, start + characters).join('')
  }
}

/** The one that the panel left, or an empty one after the tab of the task was closed. */
export function openScriptChat(taskId: number): ScriptChat {
  const known = shown.get(taskId)
  return known && hasStoredChat(taskId) ? known : showScriptChat(taskId, readChatMessages(taskId))
}

/** In place of the present one, which ends in the history what it has begun. */
export function showScriptChat(taskId: number, messages: Conversation): ScriptChat {
  void shown.get(taskId)?.save()
  const chat = new ScriptChat(taskId, messages)
  shown.set(taskId, chat)
  storeChatMessages(taskId, messages)
  // It may also be left from the window before it was loaded anew.
  setScriptAiGenerating(taskId, false)
  return chat
}

registerBeforeQuitHook(() => Promise.all([...shown.values()].map((chat) => chat.save())))
