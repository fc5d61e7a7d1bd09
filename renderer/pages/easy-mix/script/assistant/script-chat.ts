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
  #saved?: Conversation
  /** The last message as it will be when it is typed. */
  #whole?: ChatMessage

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
    this.#end()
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

  /** What is typed already stays. */
  cancel(): void {
    this.#end()
    this.#rest()
  }

  say(text: string): void {
    this.#add({ role: 'assistant', text })
  }

  async typeOutText(text: string, signal: AbortSignal): Promise<void> {
    let typed = ''
    this.#begin({ role: 'assistant', text: typed }, { role: 'assistant', text }, signal)
    for await (const part of inPace(text, TEXT_PACE, signal)) {
      typed += part
      this.#replaceLast({ role: 'assistant', text: typed })
    }
  }

  async typeOutTable(answer: readonly ScriptTableRow[], source: TableSource, signal: AbortSignal): Promise<void> {
    // Rewrites have no scenes of their own.
    const rows = source === 'rewrite' ? answer.map((row) => ({ ...row, sceneDesc: '' })) : answer
    const table = rows.map((row) => ({ ...row, lines: row.lines.map(() => ''), sceneDesc: '' }))
    const messageOf = (shown: readonly ScriptTableRow[]): ChatMessage => ({
      role: 'assistant',
      text: '',
      table: [...shown],
      source,
    })
    this.#begin(messageOf(table), messageOf(rows), signal)
    for (const [index, { lines, sceneDesc }] of rows.entries()) {
      const change = (fields: Partial<ScriptTableRow>) => {
        const row = table[index]
        if (row) table[index] = { ...row, ...fields }
        this.#replaceLast(messageOf(table))
      }
      for (const [place, line] of lines.entries())
        for await (const part of inPace(line, TABLE_PACE, signal)) {
          const typed = table[index]?.lines ?? []
          change({ lines: typed.with(place, (typed[place] ?? '') + part) })
        }
      for await (const part of inPace(sceneDesc, TABLE_PACE, signal))
        change({ sceneDesc: (table[index]?.sceneDesc ?? '') + part })
    }
  }

  /** For good: power may fail, and the window forgets when it closes. */
  async save(): Promise<void> {
    const messages = this.#conversation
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

  /** Whoever reads it later has the whole answer, also when the window ends before all of it is typed. */
  get #conversation(): Conversation {
    const { messages } = this.state
    return this.#whole ? messages.with(-1, this.#whole) : messages
  }

  #store(): void {
    if (this.#isShown) storeChatMessages(this.taskId, this.#conversation)
  }

  #begin(typed: ChatMessage, whole: ChatMessage, signal: AbortSignal): void {
    if (signal.aborted) return
    this.#add(typed)
    this.#whole = whole
    this.#store()
    this.set({ streaming: true })
  }

  #add(message: ChatMessage): void {
    this.set({ messages: [...this.state.messages, message] })
    this.#store()
  }

  #replaceLast(message: ChatMessage): void {
    this.set({ messages: this.state.messages.with(-1, message) })
  }

  #end(): void {
    this.#run?.abort()
    this.#run = undefined
    this.#whole = undefined
  }

  #rest(): void {
    this.#end()
    if (this.#isShown) setScriptAiGenerating(this.taskId, false)
    this.set({ thinking: false, streaming: false })
    this.#store()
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
