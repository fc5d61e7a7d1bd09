import { useEffect } from 'react'

export interface ImagePasteHandlers {
  onFiles: (files: File[]) => void
  /** Neither pictures nor text came with the paste: the main process can still see what lies in the clipboard. */
  onNothing: () => void
  /** Leaves some pastes to others; by default all are taken. */
  accepts?: (event: ClipboardEvent) => boolean
}

/** Takes pictures pasted anywhere in the window; pasted text goes where it was meant to. */
export function useImagePaste(active: boolean, { onFiles, onNothing, accepts }: ImagePasteHandlers): void {
  useEffect(() => {
    if (!active) return
    const takePaste = (event: ClipboardEvent) => {
      if (accepts && !accepts(event)) return
      const items = [...(event.clipboardData?.items ?? [])]
      const files = items
        .filter(({ kind, type }) => kind === 'file' && type.startsWith('image/'))
        .map((item) => item.getAsFile())
        .filter((file) => file !== null)
      if (!files.length && event.clipboardData?.getData('text/plain').trim()) return
      event.preventDefault()
      if (files.length) onFiles(files)
      else onNothing()
    }
    window.addEventListener('paste', takePaste)
    return () => window.removeEventListener('paste', takePaste)
  }, [active, onFiles, onNothing, accepts])
}
