import path from 'node:path'
import type { CloudItem, CloudUploadType, LocalFile, UploadProgress } from '../../../common/records/cloud'
import { postJson } from '../../core/backend-client'
import { assertImages } from '../../core/moderation'
import { cleanupWorkDir } from '../../media/work-folders'
import { cancelledError, reasonOf } from '../failures'
import { DRIVE_API } from '../paths'
import { type MediaLimits, type PreparedFile, prepareFile } from './prepare-file'
import { progressReport, type Report } from './progress'
import { transferFile } from './transfer'

export interface UploadSettings {
  uploadType: CloudUploadType
  parentId: number
  /** In bytes; larger files are compressed. */
  limits?: MediaLimits
  /** False for work files that no other user sees. */
  moderate?: boolean
  /** Sends the file as it is, whatever its format. */
  keepFormat?: boolean
  /** The backend keeps the accompaniment alone. */
  vocalSeparate?: boolean
  onProgress?(progress: UploadProgress): void
  isCancelled?(): boolean
}
export interface FileUpload extends UploadSettings {
  file: LocalFile
  /** Place among the files of one call, from 1. */
  index?: number
  total?: number
}
export interface UploadedFile {
  item: CloudItem
  /** An HDR picture was brought to SDR. */
  tonemapped: boolean
}

/** Brings one local file into the drive. Until it is there as a whole, nothing of it shows. */
export async function uploadOneFile(upload: FileUpload): Promise<UploadedFile> {
  const { index = 1, total = 1 } = upload
  const name = (upload.file.name || path.basename(upload.file.path)).replace(/[\\/]/g, '_')
  const file = { path: upload.file.path, name }
  const report = progressReport({ fileName: name, index, total }, upload.onProgress)
  const workDirs: (string | undefined)[] = []
  try {
    return await runSteps({ ...upload, file }, report, workDirs)
  } catch (failure) {
    report('error', 0, reasonOf(failure))
    throw failure
  } finally {
    await Promise.all(workDirs.map(cleanupWorkDir))
  }
}

async function runSteps(upload: FileUpload, report: Report, workDirs: (string | undefined)[]): Promise<UploadedFile> {
  const { uploadType, limits, keepFormat, isCancelled = () => false } = upload
  const checkpoint = () => {
    if (isCancelled()) throw cancelledError()
  }
  const prepared = await prepareFile(upload.file, { limits, keepFormat, report, checkpoint, workDirs })
  checkpoint()
  report('prepare', 35, '生成封面与缩略图…')
  const onProgress = (fraction: number) => report('upload', 45 + fraction * 24, '上传中…')
  const { objectKey, ...assetKeys } = await transferFile(prepared, { uploadType, isCancelled, onProgress, workDirs })

  checkpoint()
  if (prepared.kind === 'image' && upload.moderate !== false) {
    report('moderate', 70, '内容审核中…')
    await assertImages('cloud.upload', [objectKey])
    checkpoint()
  }
  report('confirm', 90, '写入素材库…')
  const item = await confirm(upload, prepared, { objectKey, ...assetKeys })
  if (isCancelled()) await withdraw(item)
  report('done', 100, '完成')
  return { item, tonemapped: prepared.tonemapped }
}

const confirm = ({ uploadType, parentId, moderate, vocalSeparate }: FileUpload, file: PreparedFile, keys: object) =>
  postJson<CloudItem>(DRIVE_API.uploadConfirm, {
    uploadType,
    parentId,
    fileName: file.fileName,
    fileSize: file.bytes,
    ...keys,
    ...(moderate === false && { moderate }),
    ...(vocalSeparate && { vocalSeparate }),
  })

/** The cancel came while the drive took the file in. */
async function withdraw({ id }: CloudItem): Promise<never> {
  await postJson(DRIVE_API.purge, { ids: [id] })
  throw cancelledError()
}
