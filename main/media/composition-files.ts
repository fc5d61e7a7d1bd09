// Rendered films leaving the composition folder: saved under a name, copied or moved into a folder, deleted.
import { rm } from 'node:fs/promises'
import path from 'node:path'
import type { Answer } from '../../common/records/compose'
import { desktop } from '../core/desktop'
import { dialogs } from '../core/dialogs'
import { isCompositionFilePath } from './composition-folder'
import { copyIntoFolder, copyIntoPlace, createExportFolder, moveIntoFolder, sanitizeFilename } from './export-files'
import { localFile } from './local-file'

export const MP4_FILES = [{ name: 'MP4 视频', extensions: ['mp4'] }]

const coverOf = (filePath: string) => filePath.replace(/\.mp4$/i, '-cover.webp')
const removeQuietly = (filePath: string) => rm(filePath, { recursive: true, force: true }).catch(() => undefined)

/** The user confirms a name that exists; its file is replaced only once the new one is complete. */
export async function saveComposition(request: {
  filePath: string
  filename?: string
}): Promise<Answer<{ filePath: string }>> {
  const source = localFile(request?.filePath)
  if (!source || !isCompositionFilePath(source)) return { ok: false, error: '无效的本地成片路径' }
  const target = await dialogs.chooseSavePath({
    title: '保存混剪成片',
    folder: desktop().folders.downloads,
    name: request.filename || 'quorix-mix.mp4',
    filters: MP4_FILES,
  })
  if (!target) return { ok: false, cancelled: true }
  await copyIntoPlace(source, target)
  return { ok: true, filePath: target }
}

interface CompositionFile {
  filePath: string
  filename?: string
}

async function takeOut({ filePath }: CompositionFile, name: string, folder: string, move: boolean): Promise<void> {
  if (!move) {
    await copyIntoFolder(filePath, folder, name)
    return
  }
  await moveIntoFolder(filePath, folder, name)
  await removeQuietly(coverOf(filePath))
}

export async function downloadCompositions(
  request: { files: CompositionFile[]; move?: boolean },
  onProgress: (progress: { completed: number; total: number }) => void,
) {
  const move = Boolean(request?.move)
  const files = (request?.files ?? []).filter((file) => isCompositionFilePath(file?.filePath ?? ''))
  if (!files.length) return { ok: false as const, error: '没有可下载的成片' }
  const chosen = await dialogs.chooseFolder({ title: '选择成片保存目录' })
  if (!chosen) return { ok: false as const, cancelled: true as const }

  const directory = files.length === 1 ? chosen : await createExportFolder(chosen)
  const failures: { filename: string; error: string }[] = []
  for (const [index, file] of files.entries()) {
    const filename = sanitizeFilename(file.filename || path.basename(file.filePath))
    await takeOut(file, filename, directory, move).catch((failure: Error) =>
      failures.push({ filename, error: failure.message }),
    )
    onProgress({ completed: index + 1, total: files.length })
  }
  const error = failures.length ? `${failures.length} 条${move ? '移动' : '拷贝'}失败` : undefined
  return { ok: !failures.length, exported: files.length - failures.length, directory, failures, error }
}

/** Deletes films with their covers and what a failed render left beside them. */
export async function cleanupCompositions(filePaths: unknown): Promise<number> {
  let removed = 0
  for (const filePath of Array.isArray(filePaths) ? filePaths : []) {
    if (typeof filePath !== 'string' || !isCompositionFilePath(filePath)) continue
    await rm(filePath, { force: true }).then(
      () => removed++,
      () => undefined,
    )
    const [, film] = /^quorix-mix-(\d+-\d+)\.mp4$/i.exec(path.basename(filePath)) ?? []
    if (!film) continue
    await removeQuietly(coverOf(filePath))
    await removeQuietly(path.join(path.dirname(filePath), `.quorix-subtitles-${film}`))
  }
  return removed
}
