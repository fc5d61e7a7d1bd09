import { useEffect } from 'react'
import { isActivePage } from '../../../shell/active-page'
import { droppedFilePath } from '../../../task-center/file-drop'
import { isMeantForPage } from '../../../ui/kit/meant-for-page'
import { useLatest } from '../../../ui/use-latest'

/** Files copied in the system's file manager, pasted anywhere on the page but into a text field. */
export function useFilePaste(onPaste: (paths: string[]) => void): void {
  const latest = useLatest(onPaste)
  useEffect(() => {
    const take = (event: ClipboardEvent) => {
      const { clipboardData } = event
      if (!clipboardData?.files.length || !isActivePage('home') || !isMeantForPage(event)) return
      event.preventDefault()
      latest.current([...clipboardData.files].map(droppedFilePath).filter(Boolean))
    }
    window.addEventListener('paste', take)
    return () => window.removeEventListener('paste', take)
  }, [latest])
}
