import path from 'node:path'
import { defaultError } from '../../../common/errors'
import { uploadOneFile } from '../../cloud/upload/upload-file'
import { safeFileName } from '../../core/safe-name'
import { extractAudioToMp3 } from '../../media/audio-assets'
import { extractVideoCoverWebp } from '../../media/covers'
import { probeMedia } from '../../media/probe'
import type { RemakeJob, SourceVideo } from './job'

const DRAFT_BOX = 3

export interface SourceFiles {
  videoCloudFileId: number
  /** Missing for a silent video. */
  audioCloudFileId?: number
  coverCloudFileId?: number
}

/** Puts the video, its sound and its cover into the draft box. */
export async function uploadSource({ path: videoPath, title }: SourceVideo, job: RemakeJob): Promise<SourceFiles> {
  const { folder, signal, report } = job
  const { hasVideo, hasAudio } = await probeMedia(videoPath).catch(() => ({ hasVideo: false, hasAudio: false }))
  if (!hasVideo) throw defaultError('无法读取视频')
  report('extract', 45, '提取封面与音频…')
  const [cover, sound] = [path.join(folder, 'cover.webp'), path.join(folder, 'sound.mp3')]
  // A task does without its cover, not without its speech.
  const drawing = extractVideoCoverWebp(videoPath, cover).then(
    () => true,
    () => false,
  )
  if (hasAudio) await extractAudioToMp3(videoPath, sound).finally(() => drawing)
  const hasCover = await drawing
  signal.throwIfAborted()

  report('upload', 55, '上传素材…')
  const stem = safeFileName(title, path.parse(videoPath).name)
  const failed = new AbortController()
  const upload = async (filePath: string, extension: string) => {
    const file = { path: filePath, name: `${stem}${extension}` }
    const isCancelled = () => failed.signal.aborted || signal.aborted
    return (await uploadOneFile({ file, uploadType: DRAFT_BOX, parentId: 0, isCancelled })).item.id
  }
  const required = (filePath: string, extension: string) =>
    upload(filePath, extension).catch((failure) => {
      failed.abort(failure)
      return 0
    })
  // Waits for all: none may still read the folder when it is removed.
  const [videoCloudFileId, audioCloudFileId, coverCloudFileId] = await Promise.all([
    required(videoPath, path.extname(videoPath)),
    hasAudio ? required(sound, '.mp3') : undefined,
    hasCover ? upload(cover, '.webp').catch(() => undefined) : undefined,
  ])
  failed.signal.throwIfAborted()
  return { videoCloudFileId, audioCloudFileId, coverCloudFileId }
}
