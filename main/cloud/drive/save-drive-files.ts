import type { DownloadResult } from '../../../common/records/cloud'
import { postJson } from '../../core/backend-client'
import { desktop } from '../../core/desktop'
import { dialogs } from '../../core/dialogs'
import { reasonOf } from '../../core/failures'
import { safeFileName } from '../../core/safe-name'
import { downloadFile } from '../../media/download'
import { DRIVE_API } from '../paths'

interface DownloadItem {
  id: number
  url: string
  fileName: string
}

/** Asks for a place for one file after the other, until the user has enough. What goes wrong with one is told in its own result. */
export async function saveDriveFiles(ids: number[]): Promise<DownloadResult[]> {
  const answer = await postJson<{ items?: DownloadItem[] } | null>(DRIVE_API.download, { ids })
  const results: DownloadResult[] = []
  for (const item of answer?.items ?? []) {
    const result = await saveOne(item)
    results.push(result)
    if ('cancelled' in result && result.cancelled) break
  }
  return results
}

async function saveOne({ id, url, fileName }: DownloadItem): Promise<DownloadResult> {
  try {
    const place = { title: '保存文件', folder: desktop().folders.downloads, name: safeFileName(fileName, 'file') }
    const filePath = await dialogs.chooseSavePath(place)
    if (!filePath) return { id, cancelled: true }
    await downloadFile(url, filePath)
    return { id, cancelled: false, filePath }
  } catch (failure) {
    return { id, error: reasonOf(failure) }
  }
}
