/*
 * Draws the conversation: its start time, the messages in order and, below them, the buttons for
 * the newest answer. It keeps no state of its own; the messages come from the session through the
 * composer, and the shots to import go back out through onImport. Each message is drawn by its
 * role, its shots and its state.
 */
import { ChevronDown, PencilLine, Plus, RotateCw, Star, Trash2 } from 'lucide-react'
import { useContext, useLayoutEffect, useRef } from 'react'
import type { ShotReply } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { DesignScaleContext } from '../../../ui/design-scale'
import { Button, IconButton } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import type { AiChatMessage } from '../editor-session'
import './conversation-panel.css'
import { ReplyTable } from './reply-table'

/**
 * start is shown as it is, so it must already be formatted. The messages must be a new array after
 * every change, because the scroll effect compares the array itself.
 */
interface ConversationPanelProps {
  start: string
  messages: readonly AiChatMessage[]
  onImport: (shots: readonly ShotReply[]) => void
}

/** Lies over the sidebar, between the choice of knowledge and the tools. */
export function ConversationPanel({ start, messages, onImport }: ConversationPanelProps) {
  const { t } = useI18n()
  const { sx, sy } = useContext(DesignScaleContext)
  const list = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: every new message comes into view
  useLayoutEffect(() => {
    if (list.current) list.current.scrollTop = list.current.scrollHeight
  }, [messages])
  const soon = t('aiFilm.slot.comingSoon')
  // Only the last message counts. After a table of shots, a new question puts a pending answer at
  // the end, so the import button goes away; a tip hides it too, until the tip is removed and the
  // table is last again.
  const shots = messages.at(-1)?.shots ?? []
  return (
    <section className="ai-chat" style={{ top: -558 * sy, width: 348 * sx, height: 504 * sy }}>
      <header className="ai-chat__head">
        <h2>{t('aiEditor.newChat')}</h2>
        {[PencilLine, Star, Trash2].map((Icon, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the icons never change
          <IconButton key={index} label={soon} aria-disabled="true">
            <Icon className="i" />
          </IconButton>
        ))}
      </header>
      <div ref={list} className="ai-chat__list scroll" role="log">
        <time className="num">{start}</time>
        {messages.map((message, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: messages are only added at the end
          <Message key={index} {...message} />
        ))}
      </div>
      {shots.length > 0 && (
        <footer className="ai-chat__actions">
          <Button variant="soft" size="sm" onClick={() => onImport(shots)}>
            <ChevronDown className="i i-12" />
            {t('aiEditor.importScript')}
          </Button>
          <Button variant="secondary" size="sm" aria-disabled="true" data-instant-tip={soon}>
            <Plus className="i i-12" />
            {t('aiEditor.rewrite')}
          </Button>
          <Button variant="secondary" size="sm" aria-disabled="true" data-instant-tip={soon}>
            <RotateCw className="i i-12" />
            {t('aiEditor.resend')}
          </Button>
        </footer>
      )}
    </section>
  )
}

/**
 * The order of the cases matters: a question is shown as written, an answer with shots becomes a
 * table and its content is not shown, and the rest is text. Pending, failed and tip messages get a
 * class from their state; a finished answer has none.
 */
function Message({ role, content, shots, state }: AiChatMessage) {
  const { t } = useI18n()
  if (role === 'user') return <p className="ai-chat__question">{content}</p>
  if (shots?.length) return <ReplyTable shots={shots} />
  return (
    <p className={classNames('ai-chat__answer', state && `is-${state}`)}>
      {state === 'pending' && <DotsSpinner />}
      {state === 'pending' ? t('aiEditor.thinking') : content}
    </p>
  )
}
