import { Star, Trash2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useI18n } from '../../../../i18n/locale'
import { getLocale } from '../../../../i18n/translate'
import { ConfirmDialog } from '../../../../library/dialogs/confirm-dialog'
import { IconButton } from '../../../../ui/kit/button'
import { Modal } from '../../../../ui/kit/modal'
import { EmptyState } from '../../../../ui/kit/states'
import { useEscape } from '../../../../ui/kit/use-escape'
import { type ChatHistoryEntry, listChatHistory, starChat } from './chat-history'
import { type Conversation, chatPreview } from './chat-messages'
import './history-dialog.css'

interface HistoryDialogProps {
  taskId: number
  taskTitle: string
  onClose: () => void
  onOpen: (messages: Conversation) => void
}

export function HistoryDialog({ taskId, taskTitle, onClose, onOpen }: HistoryDialogProps) {
  const { t } = useI18n()
  const [entries, setEntries] = useState<ChatHistoryEntry[]>()
  const [deleting, setDeleting] = useState<ChatHistoryEntry>()
  useEscape(onClose, !deleting)
  useEffect(() => {
    let isOpen = true
    void listChatHistory(taskId).then((found) => isOpen && setEntries(found))
    return () => {
      isOpen = false
    }
  }, [taskId])

  const star = async (entry: ChatHistoryEntry) => {
    if (!(await starChat(taskId, entry))) return
    setEntries((all) => all?.map((other) => (other.id === entry.id ? { ...other, starred: !entry.starred } : other)))
  }
  const remove = async ({ id }: ChatHistoryEntry) => {
    setDeleting(undefined)
    const isDeleted = await window.remix.deleteAiChatHistory({ taskId, id }).then(
      () => true,
      () => false,
    )
    if (isDeleted) setEntries((all) => all?.filter((other) => other.id !== id))
  }
  return (
    <>
      <Modal open width="520px" title={t('scriptAssistant.history')} testId="script-ai-history" onClose={onClose}>
        <p className="chat-history__subject cut">
          {t('scriptAssistant.historySubject', { title: taskTitle.trim() || `#${taskId}` })}
        </p>
        {!entries && <p className="chat-history__note">{t('common.loading')}</p>}
        {entries?.length === 0 && <EmptyState title={t('scriptAssistant.historyEmpty')} />}
        <ul className="chat-history">
          {entries?.map((entry) => (
            <li key={entry.id}>
              <button type="button" className="chat-history__entry" onClick={() => onOpen(entry.messages)}>
                <b className="cut">{entry.title}</b>
                <span>{chatPreview(entry.messages)}</span>
                <time className="num">{new Date(entry.createdAt).toLocaleString(getLocale())}</time>
              </button>
              <IconButton label={t('scriptAssistant.star')} pressed={entry.starred} onClick={() => star(entry)}>
                <Star className={entry.starred ? 'i i-fill' : 'i'} />
              </IconButton>
              <IconButton label={t('common.delete')} onClick={() => setDeleting(entry)}>
                <Trash2 className="i" />
              </IconButton>
            </li>
          ))}
        </ul>
      </Modal>
      {deleting && (
        <ConfirmDialog
          width="420px"
          title={t('scriptAssistant.historyDelete')}
          confirmLabel={t('common.delete')}
          onClose={() => setDeleting(undefined)}
          onConfirm={() => remove(deleting)}
        >
          {t('scriptAssistant.historyDeleteBody')}
        </ConfirmDialog>
      )}
    </>
  )
}
