// Conversations that the service keeps for a task.
import type { AiChatHistoryEntry } from '../../../../../common/records/remix'
import { translate } from '../../../../i18n/translate'
import { type ChatMessage, type Conversation, chatTitle, parseConversation } from './chat-messages'

export interface ChatHistoryEntry {
  id: number
  title: string
  createdAt: number
  starred: boolean
  messages: ChatMessage[]
}

/** Newest first. A damaged entry is left out. */
export async function listChatHistory(taskId: number): Promise<ChatHistoryEntry[]> {
  const entries = await window.remix.listAiChatHistory(taskId)
  return entries
    .flatMap(({ id, title, starred = false, createTime = '', messagesJson }) => {
      const messages = parseConversation(messagesJson)
      // A missing or unreadable time parses to NaN, so the entry counts as made now and sorts
      // towards the top.
      const createdAt = Date.parse(createTime) || Date.now()
      return messages
        ? { id, title: title || translate('scriptAssistant.untitledEntry'), createdAt, starred, messages }
        : []
    })
    .sort((a, b) => b.createdAt - a.createdAt)
}

/** Changes it to the opposite. */
export const starChat = (taskId: number, { id, title, messages, starred }: ChatHistoryEntry) =>
  window.remix.saveAiChatHistory({
    taskId,
    request: { id, title, messagesJson: JSON.stringify(messages), starred: !starred },
  })

/** The same conversation with fewer messages. */
const isBeginning = ({ messagesJson }: AiChatHistoryEntry, json: string): boolean =>
  messagesJson.length > 2 && json.startsWith(`${messagesJson.slice(0, -1)},`)

async function save(taskId: number, messages: Conversation): Promise<void> {
  const messagesJson = JSON.stringify(messages)
  const entries = await window.remix.listAiChatHistory(taskId)
  // The same text is already kept, so nothing is written and that entry keeps its title and star.
  if (entries.some((entry) => entry.messagesJson === messagesJson)) return
  // A stored [A] turned into [A, is how [A,B] begins, so a conversation that went on finds its
  // earlier state.
  const earlier = entries.find((entry) => isBeginning(entry, messagesJson))
  // The grown conversation is sent under the id of the earlier entry, with its title and star. One
  // without a beginning in the list goes without an id and is titled after its first question.
  const request = earlier
    ? { id: earlier.id, title: earlier.title, starred: earlier.starred, messagesJson }
    : { title: chatTitle(messages), messagesJson }
  await window.remix.saveAiChatHistory({ taskId, request })
}

let lastSave: Promise<unknown> = Promise.resolve()

/** One after the other, or the same conversation is added twice. False when it could not be saved. */
export function saveChatToHistory(taskId: number, messages: Conversation): Promise<boolean> {
  // An empty conversation counts as saved, and no request is made.
  if (!messages.length) return Promise.resolve(true)
  const saved = lastSave
    .then(() => save(taskId, messages))
    .then(
      () => true,
      () => false,
    )
  // Later saves wait for this promise. It settles to true or false and never rejects, so a failed
  // save does not stop the ones after it.
  lastSave = saved
  return saved
}
