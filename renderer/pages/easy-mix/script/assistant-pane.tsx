import { Sparkles } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { TaskShot } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { useStore } from '../../../ui/store'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import type { ShotEditing } from '../saving/shot-editing'
import { AskBox } from './assistant/ask-box'
import './assistant/assistant-pane.css'
import { type AssistantSheet, ChatBody } from './assistant/chat-body'
import type { Conversation } from './assistant/chat-messages'
import { HistoryDialog } from './assistant/history-dialog'
import { RewriteSheet } from './assistant/rewrite-sheet'
import { openScriptChat, showScriptChat } from './assistant/script-chat'
import { TemplateSheet } from './assistant/template-sheet'
import { useGenerations } from './assistant/use-generations'
import { useScriptImport } from './assistant/use-script-import'

interface AssistantPaneProps {
  taskId: number
  taskTitle: string
  rewriting: boolean
  /** Rises each time the rewrite button of the table asks for the rewrite sheet. */
  openRewriteSignal: number
  shots: readonly TaskShot[]
  editing: ShotEditing
}

/** Writes script lines in a conversation; the script takes them over when the user imports them. */
export function AssistantPane(props: AssistantPaneProps) {
  const { taskId, taskTitle, rewriting, openRewriteSignal, shots, editing } = props
  const { t } = useI18n()
  const { toast } = useToast()
  const [chat, setChat] = useState(() => openScriptChat(taskId))
  const [sheet, setSheet] = useState<AssistantSheet>()
  const [historyOpen, setHistoryOpen] = useState(false)
  const state = useStore(chat, (current) => current)
  const generations = useGenerations(chat, shots)
  const importRows = useScriptImport(editing)

  const latest = useLatest(chat)
  useEffect(() => () => void latest.current.save(), [latest])
  useEffect(() => {
    if (openRewriteSignal > 0) setSheet('rewrite')
  }, [openRewriteSignal])

  const show = (messages: Conversation) => {
    setSheet(undefined)
    setHistoryOpen(false)
    setChat(showScriptChat(taskId, messages).markSaved())
  }
  const startNew = () => {
    if (state.messages.length || state.ask.trim() || sheet) show([])
    else toast(t('scriptAssistant.alreadyNew'))
  }
  const focusAskBox = () => document.getElementById(`script-ask-${taskId}`)?.focus()
  const writeFreely = () => {
    setSheet(undefined)
    requestAnimationFrame(focusAskBox)
  }
  const sheetProps = { disabled: rewriting, onClose: () => setSheet(undefined), onWriteFreely: writeFreely }
  return (
    <section
      className="card script-assistant"
      aria-label={t('scriptAssistant.title')}
      data-testid="script-ai-assistant"
    >
      <header className="script-assistant__head">
        <h2>
          <Sparkles className="i" />
          {t('scriptAssistant.title')}
        </h2>
        <Button variant="ghost" size="sm" onClick={startNew}>
          {t('scriptAssistant.newChat')}
        </Button>
        <Button variant="ghost" size="sm" onClick={() => setHistoryOpen(true)}>
          {t('scriptAssistant.history')}
        </Button>
      </header>
      <div className="script-assistant__main">
        <div className="script-assistant__home" inert={sheet !== undefined}>
          <ChatBody
            {...state}
            sheet={sheet}
            onOpenSheet={setSheet}
            onStart={(ask) => {
              chat.set({ ask })
              focusAskBox()
            }}
            onRepeat={(source) => generations[source].start()}
            onImport={importRows}
          />
          <AskBox id={`script-ask-${taskId}`} chat={chat} />
        </div>
        {sheet === 'template' && (
          <TemplateSheet {...sheetProps} {...generations.template} onStarted={() => setSheet(undefined)} />
        )}
        {sheet === 'rewrite' && (
          <RewriteSheet {...sheetProps} {...generations.rewrite} shots={shots} onStarted={() => setSheet(undefined)} />
        )}
      </div>
      {historyOpen && (
        <HistoryDialog taskId={taskId} taskTitle={taskTitle} onClose={() => setHistoryOpen(false)} onOpen={show} />
      )}
    </section>
  )
}
