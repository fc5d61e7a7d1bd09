import { type DragEvent, useState } from 'react'
import { useLatest } from '../ui/use-latest'
import { droppedFilePath, isFileDragEvent, resolveDropFolder } from './file-drop'

export interface FolderFileDropOptions {
  currentFolderId: number
  disabled?: boolean
  onDropPaths: (paths: string[], folderId: number) => void
}

/** Lets a grid take files of the operating system, for itself or for the folder card under the pointer. */
export function useFolderFileDrop(options: FolderFileDropOptions) {
  const [dropFolderId, setDropFolderId] = useState<number | null>(null)
  const latest = useLatest(options)

  const [dropHandlers] = useState(() => {
    const take = (event: DragEvent) => {
      event.preventDefault()
      event.stopPropagation()
      return resolveDropFolder(event.target, latest.current.currentFolderId).folderId
    }
    const showTarget = (event: DragEvent) => {
      if (latest.current.disabled || !isFileDragEvent(event)) return
      setDropFolderId(take(event))
      event.dataTransfer.dropEffect = 'copy'
    }
    return {
      onDragEnter: showTarget,
      onDragOver: showTarget,
      onDragLeave(event: DragEvent) {
        const entered = event.relatedTarget
        if (!(entered instanceof Node && event.currentTarget.contains(entered))) setDropFolderId(null)
      },
      onDrop(event: DragEvent) {
        if (!isFileDragEvent(event)) return
        const folderId = take(event)
        setDropFolderId(null)
        if (latest.current.disabled) return
        const paths = [...event.dataTransfer.files].map(droppedFilePath).filter(Boolean)
        if (paths.length) latest.current.onDropPaths(paths, folderId)
      },
    }
  })
  return { dropFolderId, dropHandlers }
}
