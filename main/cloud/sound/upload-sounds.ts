import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { CancelledError } from '../../../common/errors'
import type { CloudItem, LocalFile, UploadProgress } from '../../../common/records/cloud'
import type { PhaseProgress } from '../../../common/records/core'
import { reasonOf } from '../../core/failures'
import { inPool, uploadConcurrency } from '../../core/pool'
import { extractAudioToMp3 } from '../../media/audio-assets'
import { inWorkFolder } from '../../media/work-folders'
import { localFile } from '../pick-files'
import { uploadLocalFiles } from '../upload/upload-files'

const CONVERTED_PERCENT = 30

export interface SoundsUpload {
  /** Films or sound files. */
  files: LocalFile[]
  parentId: number
  vocalSeparate?: boolean
  /** Waits while the service can't be reached, and goes on when it is back. */
  outlastsOutages?: boolean
  onProgress?(progress: PhaseProgress): void
  isCancelled?(): boolean
}
export interface UploadedSounds {
  items: CloudItem[]
  /** "<file name>：<reason>" for each file that failed. */
  errors: string[]
}

/** Takes the sound out of each file and stores it as an MP3 of that name. */
export function uploadSounds({ files, onProgress, ...target }: SoundsUpload): Promise<UploadedSounds> {
  const { isCancelled = () => false } = target
  return inWorkFolder(async (folder) => {
    let converted = 0
    const sounds = await inPool(files, uploadConcurrency(), async (file, index) => {
      try {
        if (isCancelled()) throw new CancelledError()
        return localFile(await extract(file, index, folder))
      } catch (failure) {
        return `${file.name}：${reasonOf(failure, '提取失败')}`
      } finally {
        converted += 1
        const percent = (converted / files.length) * CONVERTED_PERCENT
        onProgress?.({ percent: Math.floor(percent), label: '提取音频…', phase: 'extract' })
      }
    })
    const made = sounds.filter((sound) => typeof sound !== 'string')
    const failed = sounds.filter((sound) => typeof sound === 'string')
    const report = onProgress && overallProgress(made.length, onProgress)
    const { items, errors } = await uploadLocalFiles({ ...target, uploadType: 4, files: made, onProgress: report })
    return { items, errors: [...failed, ...errors] }
  })
}

/** Each sound lies in a folder of its own, since sources may share their names. */
async function extract({ path: sourcePath, name }: LocalFile, index: number, folder: string): Promise<string> {
  const place = path.join(folder, String(index + 1))
  await mkdir(place)
  const mp3 = path.join(place, `${path.parse(name).name.trim() || `音频${index + 1}`}.mp3`)
  await extractAudioToMp3(sourcePath, mp3, { stereo: true })
  return mp3
}

/** The mean of all files' progress, behind that of their conversion. */
function overallProgress(count: number, onProgress: (progress: PhaseProgress) => void) {
  const percents = new Array<number>(count).fill(0)
  return ({ index, percent, label, phase }: UploadProgress) => {
    percents[index - 1] = phase === 'error' ? 100 : percent
    const mean = percents.reduce((sum, one) => sum + one, 0) / count
    const overall = CONVERTED_PERCENT + (mean * (100 - CONVERTED_PERCENT)) / 100
    onProgress({ percent: Math.floor(overall), label, phase })
  }
}
