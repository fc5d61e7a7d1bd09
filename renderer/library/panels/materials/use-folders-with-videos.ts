import { useEffect, useMemo, useRef, useState } from 'react'
import type { CloudItem } from '../../../../common/records/cloud'
import type { FolderUploadProgress } from '../../grid/material-card'
import { isVideoFile, VIDEO_UPLOAD_TYPE } from '../../material/cloud-item'

const CHECKS_AT_ONCE = 3

/** The folders that hold a video themselves, with the ids of these videos: no other folder can be dragged into a film. */
export function useFoldersWithVideos(
  items: readonly CloudItem[],
  uploads: ReadonlyMap<number, FolderUploadProgress>,
): ReadonlyMap<number, readonly number[]> {
  const [withVideos, setWithVideos] = useState<ReadonlyMap<number, readonly number[]>>(new Map())
  /** What each folder looked like when it was last asked. */
  const checked = useRef(new Map<number, string>())
  const folders = useMemo(() => items.filter(({ folder }) => folder), [items])
  const looks = folders.map(({ id, childFileCount = 0, updateTime = '' }) => {
    const { done = 0, total = 0 } = uploads.get(id) ?? {}
    return [childFileCount, updateTime, done, total].join(':')
  })
  const allLooks = looks.join('|')

  // biome-ignore lint/correctness/useExhaustiveDependencies: `allLooks` stands for the looks
  useEffect(() => {
    let left = false
    const due = folders.flatMap(({ id }, index) => {
      const look = looks[index] ?? ''
      return checked.current.get(id) === look ? [] : { id, look }
    })
    const check = async (): Promise<void> => {
      const next = due.shift()
      if (!next || left) return
      const answer = await window.cloud
        .browse({ uploadType: VIDEO_UPLOAD_TYPE, folderId: next.id, mediaType: 'video', brief: true })
        .catch(() => undefined)
      if (left) return
      if (answer?.ok) {
        checked.current.set(next.id, next.look)
        const videos = answer.data.items.filter(isVideoFile).map(({ id }) => id)
        setWithVideos((now) => {
          if (String(now.get(next.id) ?? '') === String(videos)) return now
          const changed = new Map(now)
          if (videos.length) changed.set(next.id, videos)
          else changed.delete(next.id)
          return changed
        })
      }
      return check()
    }
    for (let lane = 0; lane < CHECKS_AT_ONCE; lane++) void check()
    return () => {
      left = true
    }
  }, [folders, allLooks])
  return withVideos
}
