import { useEffect, useMemo, useState } from 'react'
import type { CloudItem } from '../../../common/records/cloud'
import { useLatest } from '../../ui/use-latest'
import {
  type FolderPreview,
  fetchFolderPreview,
  folderPreviewFromItem,
  folderPreviewKey,
  needsFolderPreview,
} from '../material/folder-preview'

/** Which files a folder card counts. */
export type FolderCountKind = 'all' | 'audio' | 'image'

/** What a folder card shows: what the folder brings along at once, the rest as soon as it is known. */
export function useFolderPreview(
  item: CloudItem,
  { countKind = 'all' }: { countKind?: FolderCountKind } = {},
): FolderPreview | undefined {
  const own = useMemo(() => folderPreviewFromItem(item), [item])
  const [fetched, setFetched] = useState<{ key: string; preview: FolderPreview }>()
  const latest = useLatest(item)
  const key = folderPreviewKey(item)
  // The folder itself knows nothing of kinds.
  const wanted = item.folder && (countKind !== 'all' || needsFolderPreview(item))

  useEffect(() => {
    if (!wanted) return
    let left = false
    void fetchFolderPreview(latest.current).then((preview) => {
      if (!left) setFetched({ key, preview })
    })
    return () => {
      left = true
    }
  }, [wanted, key, latest])

  if (!wanted || fetched?.key !== key) return own
  const { preview } = fetched
  return {
    ...preview,
    ...(own?.covers.length && { covers: own.covers, coverFormats: own.coverFormats }),
    fileCount: Math.max(own?.fileCount ?? 0, preview.fileCount),
  }
}
