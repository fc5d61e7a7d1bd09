import { createContext, type ReactNode, useContext, useEffect, useState } from 'react'
import type { RemixWork } from '../../../../common/records/remix'
import { DeleteWorkDialog } from './delete-work-dialog'
import { RenameWorkDialog } from './rename-work-dialog'
import { TaskExportsModal } from './task-exports-modal'
import { useOpenWorkPreview } from './use-open-work-preview'
import { useWorkChanges } from './use-work-changes'
import { useWorksList, type WorksList } from './use-works-list'

const KEYWORD_DEBOUNCE_MS = 300

export interface RemixExportWorks extends WorksList {
  keyword: string
  setKeyword: (keyword: string) => void
  /** The project whose works are listed; 0 as long as none is chosen. */
  catalogId: number
  setCatalogId: (id: number) => void
  openTaskWorks: (work: RemixWork) => void
  openTaskPreview: (work: RemixWork) => void
  openTaskRename: (work: RemixWork) => void
  openTaskDelete: (work: RemixWork) => void
}

const RemixExportWorksContext = createContext<RemixExportWorks | null>(null)

export function useRemixExportWorks(): RemixExportWorks {
  const works = useContext(RemixExportWorksContext)
  if (!works) throw new Error('useRemixExportWorks must be used within RemixExportWorksProvider')
  return works
}

/** The text as it was when the typing paused. */
function usePausedText(text: string): string {
  const [paused, setPaused] = useState(text)
  useEffect(() => {
    const timer = setTimeout(() => setPaused(text), KEYWORD_DEBOUNCE_MS)
    return () => clearTimeout(timer)
  }, [text])
  return paused.trim()
}

interface ProviderProps {
  /** The works of every project, in place of those of a chosen one. */
  aggregateAll?: boolean
  children: ReactNode
}

/** One list of works, with the dialogs that change them. */
export function RemixExportWorksProvider({ aggregateAll = false, children }: ProviderProps) {
  const [keyword, setKeyword] = useState('')
  const [catalogId, setCatalogId] = useState(0)
  const [dialog, setDialog] = useState<{ kind: 'films' | 'rename' | 'delete'; work: RemixWork } | null>(null)
  const searched = usePausedText(keyword)
  const list = useWorksList(aggregateAll || catalogId > 0 ? { catalogId, keyword: searched } : null)
  const { busy, rename, remove } = useWorkChanges(list)

  const close = () => setDialog(null)
  const closeAfter = async (change: Promise<boolean>) => {
    if (await change) close()
  }
  const opening = (kind: 'films' | 'rename' | 'delete') => (work: RemixWork) => setDialog({ kind, work })
  const value: RemixExportWorks = {
    ...list,
    keyword,
    setKeyword,
    catalogId,
    setCatalogId,
    openTaskWorks: opening('films'),
    openTaskPreview: useOpenWorkPreview(),
    openTaskRename: opening('rename'),
    openTaskDelete: opening('delete'),
  }
  const { kind, work } = dialog ?? {}
  return (
    <RemixExportWorksContext value={value}>
      {children}
      {work && kind === 'films' && <TaskExportsModal taskId={work.taskId} onClose={close} />}
      {work && kind === 'rename' && (
        <RenameWorkDialog
          work={work}
          busy={busy}
          onClose={close}
          onRename={(name) => void closeAfter(rename(work, name))}
        />
      )}
      {work && kind === 'delete' && (
        <DeleteWorkDialog busy={busy} onClose={close} onDelete={() => void closeAfter(remove(work))} />
      )}
    </RemixExportWorksContext>
  )
}
