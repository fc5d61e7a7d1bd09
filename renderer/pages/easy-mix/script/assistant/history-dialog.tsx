/*
 * Lists the saved conversations of one task and lets the user open, star or delete them. The list
 * is loaded when the dialog appears and again for each retry. Stars and deletions go to the
 * service first and are then applied to the list in memory, without loading it anew. Opening hands
 * the messages to the parent. A deletion passes through a second dialog, which is open as long as
 * an entry is waiting to be deleted.
 */
import { Star, Trash2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import { extractErrorText } from '../../../../../common/errors'
import { useI18n } from '../../../../i18n/locale'
import { getLocale } from '../../../../i18n/translate'
import { ConfirmDialog } from '../../../../library/dialogs/confirm-dialog'
import { IconButton } from '../../../../ui/kit/button'
import { Modal } from '../../../../ui/kit/modal'
import { EmptyState, ErrorState } from '../../../../ui/kit/states'
import { useEscape } from '../../../../ui/kit/use-escape'
import { useToast } from '../../../../ui/toast/toast'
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
  const { toastError } = useToast()
  // Undefined until a load succeeds, which keeps loading and failure apart from an empty list.
  const [entries, setEntries] = useState<ChatHistoryEntry[]>()
  // Stays set during a retry, so the error remains in view until entries arrive. From then on it
  // is hidden, because it is shown only without entries.
  const [failure, setFailure] = useState<string>()
  // Raising it runs the effect again, which is how a retry loads the list.
  const [tries, setTries] = useState(0)
  const [deleting, setDeleting] = useState<ChatHistoryEntry>()
  // Escape closes the history only while no confirmation is open in front of it.
  useEscape(onClose, !deleting)
  // biome-ignore lint/correctness/useExhaustiveDependencies: once more for each try
  useEffect(() => {
    // Each run of the effect has its own flag. The cleanup turns it off, so an answer for a former
    // task or a closed dialog changes no state.
    let isOpen = true
    listChatHistory(taskId).then(
      (found) => isOpen && setEntries(found),
      (reason) => isOpen && setFailure(extractErrorText(reason)),
    )
    return () => {
      isOpen = false
    }
  }, [taskId, tries])

  // The star changes on screen only after the service has accepted it; a refusal shows a toast and
  // leaves the list as it was. The update starts from the current list, so a deletion made
  // meanwhile is kept.
  const star = (entry: ChatHistoryEntry) =>
    starChat(taskId, entry).then(
      () =>
        setEntries((all) =>
          all?.map((other) => (other.id === entry.id ? { ...other, starred: !entry.starred } : other)),
        ),
      toastError,
    )
  const remove = ({ id }: ChatHistoryEntry) => {
    // The confirmation closes at once, but the entry stays in the list until the service has
    // deleted it, and also when that fails.
    setDeleting(undefined)
    return window.remix
      .deleteAiChatHistory({ taskId, id })
      .then(() => setEntries((all) => all?.filter((other) => other.id !== id)), toastError)
  }
  return (
    <>
      <Modal open width="520px" title={t('scriptAssistant.history')} testId="script-ai-history" onClose={onClose}>
        <p className="chat-history__subject cut">
          {t('scriptAssistant.historySubject', { title: taskTitle.trim() || `#${taskId}` })}
        </p>
        {!entries && failure === undefined && <p className="chat-history__note">{t('common.loading')}</p>}
        {!entries && failure !== undefined && (
          <ErrorState message={failure} onRetry={() => setTries((count) => count + 1)} />
        )}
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
