import path from 'node:path'
import type { LocalFile, UploadedFiles } from '../../../common/records/cloud'
import { reasonOf } from '../../core/failures'
import { inPipeline, uploadConcurrency } from '../../core/pool'
import { beginUpload, type UploadSettings } from './upload-file'

export interface FilesUpload extends UploadSettings {
  files: LocalFile[]
}

/** Uploads several files at once. The failure of one stops no other, and the call itself never fails. */
export async function uploadLocalFiles({ files, ...settings }: FilesUpload): Promise<UploadedFiles> {
  const answer: UploadedFiles = { items: [], errors: [], tonemapped: [] }
  const additions = await inPipeline(files, uploadConcurrency(), async (file, index) => {
    const name = file.name || path.basename(file.path)
    const send = await beginUpload({ ...settings, file, index: index + 1, total: files.length })
    return async () => {
      try {
        const { item, tonemapped } = await send()
        return { items: [item], tonemapped: tonemapped ? [name] : [] }
      } catch (failure) {
        return { errors: [`${name}：${reasonOf(failure)}`] }
      }
    }
  })
  for (const { items = [], errors = [], tonemapped = [] } of additions) {
    answer.items.push(...items)
    answer.errors.push(...errors)
    answer.tonemapped.push(...tonemapped)
  }
  return answer
}
