/*
 * Shows the conversation as a log in which a message with a table becomes a script table and any
 * other a text bubble. The state of the chat and both callbacks come in as props, and nothing is
 * kept here. Whether the assistant is at rest decides which tables offer their actions. A waiting
 * line stands at the end while it is thinking and no text is being typed yet.
 */
import { memo } from 'react'
import { useI18n } from '../../../../i18n/locale'
import { classNames } from '../../../../ui/kit/class-names'
import { DotsSpinner } from '../../../../ui/kit/dots-spinner'
import type { RewriteImportMode } from '../rewrite/merge-rewrite'
import './chat-list.css'
import type { ChatMessage, ScriptTableRow, TableSource } from './chat-messages'
import type { ScriptChatState } from './script-chat'
import { ScriptTable } from './script-table'

export interface ChatListProps extends Pick<ScriptChatState, 'messages' | 'thinking' | 'streaming'> {
  onRepeat: (source: Exclude<TableSource, 'question'>) => void
  onImport: (rows: readonly ScriptTableRow[], mode: RewriteImportMode) => Promise<void>
}

export function ChatList({ messages, thinking, streaming, onRepeat, onImport }: ChatListProps) {
  const { t } = useI18n()
  const isResting = !thinking && !streaming
  return (
    <div className="script-chat-list" role="log">
      {messages.map((message, index) => {
        const isLast = index === messages.length - 1
        // A table without a source is treated as one made from a template.
        const { table, source = 'template' } = message
        if (!table)
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: messages are only added
            <Bubble key={index} message={message} isTyped={isLast && streaming} />
          )
        // Only the last table can be repeated, and only at rest; that of a question never, as
        // onRepeat takes no such source. Earlier tables can be imported even while an answer is
        // under way.
        return (
          <ScriptTable
            // biome-ignore lint/suspicious/noArrayIndexKey: messages are only added
            key={index}
            rows={table}
            source={source}
            onRepeat={isLast && isResting && source !== 'question' ? () => onRepeat(source) : undefined}
            onImport={!isLast || isResting ? onImport : undefined}
          />
        )
      })}
      {thinking && !streaming && (
        <p className="script-bubble script-bubble--waiting" role="status">
          <DotsSpinner />
          {t('scriptAssistant.thinking')}
        </p>
      )}
    </div>
  )
}

/**
 * Memo skips bubbles whose message object and isTyped are unchanged, so typing redraws only the
 * bubble whose message is replaced.
 */
const Bubble = memo(function Bubble({ message, isTyped }: { message: ChatMessage; isTyped: boolean }) {
  return (
    <p
      className={classNames(
        'script-bubble',
        message.role === 'user' && 'script-bubble--mine',
        isTyped && 'script-bubble--typed',
      )}
    >
      {message.text}
    </p>
  )
})
