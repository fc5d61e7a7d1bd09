import { useEffect } from 'react'
import { isActivePage } from '../../../shell/active-page'
import { droppedFilePath } from '../../../task-center/file-drop'
import { useLatest } from '../../../ui/use-latest'

const isDialogShown = () =>
  [...document.querySelectorAll('[aria-modal="true"]')].some((dialog) =>
    dialog.checkVisibility({ visibilityProperty: true }),
  )

/** Files copied in the system's file manager, pasted anywhere on the page but into a text field. */
export function useFilePaste(onPaste: (paths: string[]) => void): void {
  const latest = useLatest(onPaste)
  useEffect(() => {
    const take = (event: ClipboardEvent) => {
      const { target, clipboardData, defaultPrevented } = event
      const isTyping = target instanceof HTMLElement && target.matches('input, textarea, [contenteditable]')
      if (defaultPrevented || isTyping || !clipboardData?.files.length || !isActivePage('home') || isDialogShown())
        return
      event.preventDefault()
      latest.current([...clipboardData.files].map(droppedFilePath).filter(Boolean))
    }
    window.addEventListener('paste', take)
    return () => window.removeEventListener('paste', take)
  }, [latest])
}
