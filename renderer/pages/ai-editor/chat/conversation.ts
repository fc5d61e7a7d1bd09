/*
 * Carries a message from the draft to its answer, all within the session. sendMessage adds the
 * question and a pending answer, waits for callAiChat, and puts the reply or the failure in the
 * pending one's place. Tips share the same list but remove themselves and are not sent along.
 */
import { formatAppErrorMessage } from '../../../../common/errors'
import type { AiChatRequest } from '../../../../common/records/remix'
import { translate } from '../../../i18n/translate'
import { formatDateTime } from '../../../library/material/format'
import type { AiChatMessage, EditorSession } from '../editor-session'
import { callAiChat } from './call-ai-chat'

const HISTORY = 6
const TIP_MS = 3000

/** The answer arrives in the session, also when the page was left meanwhile. */
export async function sendMessage(session: EditorSession, shots: AiChatRequest['shots']): Promise<void> {
  const { draft, messages, chatStart, isSending } = session.state
  const userText = draft.trim()
  if (!userText || isSending) return
  // Taken before the new question is added, so that is not sent twice. Of eight earlier messages
  // the last six go along; tips are dropped first and do not use up places.
  const history = messages
    .filter(({ state }) => state !== 'tip')
    .slice(-HISTORY)
    .map(({ role, content }) => ({ role, content }))
  // This very object is looked for later, so it must stay in the list uncopied.
  const pending: AiChatMessage = { role: 'assistant', content: '', state: 'pending' }
  session.set({
    isSending: true,
    chatStart: chatStart || formatDateTime(new Date().toISOString()),
    messages: [...messages, { role: 'user', content: userText }, pending],
  })
  const reply = await ask({ userText, shots, history })
  const isAnswered = reply.state !== 'failed'
  // The list is read again, since a tip may have come or gone during the wait.
  session.set({
    isSending: false,
    messages: session.state.messages.map((message) => (message === pending ? reply : message)),
    // What failed can be sent again, and what was written meanwhile is the next message.
    ...(isAnswered && session.state.draft === draft && { draft: '' }),
  })
}

/**
 * Turns every failure into a message, so sendMessage gets past the wait and isSending is reset.
 */
async function ask(request: AiChatRequest): Promise<AiChatMessage> {
  try {
    const { content, shots } = await callAiChat(request)
    return { role: 'assistant', content, shots }
  } catch (failure) {
    const message = formatAppErrorMessage(failure)
    return { role: 'assistant', content: translate('aiEditor.rewriteFailed', { message }), state: 'failed' }
  }
}

/** Says something for a moment. */
export function showTip(session: EditorSession, content: string): void {
  const tip: AiChatMessage = { role: 'assistant', content, state: 'tip' }
  session.set({ messages: [...session.state.messages, tip] })
  setTimeout(() => session.set({ messages: session.state.messages.filter((message) => message !== tip) }), TIP_MS)
}
