import type { DownloadResult } from '../../../common/records/cloud'
import { postJson } from '../../core/backend-client'
import { desktop } from '../../core/desktop'
import { reasonOf } from '../../core/failures'
import { safeFileName } from '../../core/safe-name'
import { downloadFile } from '../../media/download'
import { DRIVE_API } from '../paths'

interface DownloadItem {
  id: number
  url: string
  fileName: string
}

/** Asks for a place for one file after the other. What goes wrong with one is told in its own result. */
export async function saveDriveFiles(ids: number[]): Promise<DownloadResult[]> {
  const answer = await postJson<{ items?: DownloadItem[] } | null>(DRIVE_API.download, { ids })
  const results: DownloadResult[] = []
  for (const item of answer?.items ?? []) results.push(await saveOne(item))
  return results
}

async function saveOne({ id, url, fileName }: DownloadItem): Promise<DownloadResult> {
  try {
    const { dialogs, folders } = desktop()
    const place = { title: '保存文件', folder: folders.downloads, name: safeFileName(fileName, 'file') }
    const filePath = await dialogs.chooseSavePath(place)
    if (!filePath) return { id, cancelled: true }
    await downloadFile(url, filePath)
    return { id, cancelled: false, filePath }
  } catch (failure) {
    return { id, error: reasonOf(failure) }
  }
}
