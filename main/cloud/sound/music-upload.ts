// Music of the user's own, from local files or from films behind share links.
import { rm } from 'node:fs/promises'
import path from 'node:path'
import { CancelledError, defaultError } from '../../../common/errors'
import type { CloudItem, LocalFile } from '../../../common/records/cloud'
import type { PhaseProgress } from '../../../common/records/core'
import { safeFileName } from '../../core/safe-name'
import { fetchWatermarkFree } from '../../links/fetch-watermark-free'
import { parseShareLink } from '../../links/smart-parse'
import { localFile } from '../pick-files'
import { type SoundsUpload, type UploadedSounds, uploadSounds } from './upload-sounds'

type Target = Omit<SoundsUpload, 'files'>

/** Fails only when nothing arrived. */
async function uploadMusic(request: SoundsUpload): Promise<UploadedSounds> {
  const uploaded = await uploadSounds(request)
  if (request.isCancelled?.()) throw new CancelledError()
  if (!uploaded.items.length) throw defaultError(uploaded.errors.join('；') || '未选择文件')
  return uploaded
}

export const uploadLocalMusic = ({ paths, ...target }: Target & { paths: string[] }): Promise<UploadedSounds> =>
  uploadMusic({ ...target, files: (paths ?? []).map(localFile) })

export async function uploadLinkedMusic({ url, ...target }: Target & { url: string }): Promise<CloudItem> {
  const part = (from: number, to: number) => (progress: PhaseProgress) =>
    target.onProgress?.({ ...progress, percent: Math.floor(from + (progress.percent * (to - from)) / 100) })
  const film = await fetchFilm(url, part, target.isCancelled)
  try {
    const { items } = await uploadMusic({ ...target, files: [film], onProgress: part(60, 100) })
    return items[0] as CloudItem
  } finally {
    await rm(film.path, { force: true }).catch(() => undefined)
  }
}

/** A downloaded film under the title that its work has. */
export const linkedFile = (filePath: string, title: string): LocalFile => ({
  path: filePath,
  name: `${safeFileName(title, '链接音乐')}${path.extname(filePath)}`,
})

type Part = (from: number, to: number) => (progress: PhaseProgress) => void

/** The platform's own page first; when that fails, the backend's way. */
async function fetchFilm(url: string, part: Part, isCancelled?: () => boolean): Promise<LocalFile> {
  try {
    const { meta, pipeline } = await parseShareLink(url, { isCancelled, onProgress: part(0, 30) })
    return linkedFile(pipeline.source.filePath, meta.title)
  } catch {
    if (isCancelled?.()) throw new CancelledError()
    const { videoPath, title } = await fetchWatermarkFree(url, { isCancelled, onProgress: part(30, 60) })
    return linkedFile(videoPath, title)
  }
}
