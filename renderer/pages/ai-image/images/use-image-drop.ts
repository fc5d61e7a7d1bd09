import { type DragEvent, useState } from 'react'
import { isFileDragEvent } from '../../../task-center/file-drop'
import './image-drop.css'

/** Takes files of the system that are dropped onto an element. */
export function useImageDrop(onFiles: (files: File[]) => void, disabled = false) {
  const [isOver, setOver] = useState(false)
  const allow = (event: DragEvent) => {
    if (disabled || !isFileDragEvent(event)) return
    event.preventDefault()
    event.dataTransfer.dropEffect = 'copy'
    setOver(true)
  }
  return {
    dropClass: isOver ? 'image-drop is-over' : 'image-drop',
    handlers: {
      onDragEnter: allow,
      onDragOver: allow,
      onDragLeave(event: DragEvent) {
        if (!event.currentTarget.contains(event.relatedTarget as Node | null)) setOver(false)
      },
      onDrop(event: DragEvent) {
        setOver(false)
        if (disabled || !isFileDragEvent(event)) return
        event.preventDefault()
        onFiles([...event.dataTransfer.files])
      },
    },
  }
}
