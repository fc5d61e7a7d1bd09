// Presigned places in the object storage.
import { ApiError, defaultError } from '../../../common/errors'
import type { CloudUploadType } from '../../../common/records/cloud'
import { postJson } from '../../core/backend-client'
import { type PutOptions, putLocalFile } from '../../core/presigned-put'
import { DRIVE_API } from '../paths'

export interface StorageEntry {
  /** The file's ending, without the dot. */
  ext: string
  use: 'file' | 'cover' | 'sprite' | 'wave'
}
export interface StoragePlace {
  uploadType: CloudUploadType
  entry: StorageEntry
  method: string
  uploadUrl: string
  objectKey: string
}
interface Credentials {
  method?: string
  files?: { uploadUrl?: string; objectKey?: string }[]
}

/** Places for several files at once, in their order. */
export async function askForPlaces(uploadType: CloudUploadType, entries: StorageEntry[]): Promise<StoragePlace[]> {
  const answer = await postJson<Credentials | null>(DRIVE_API.uploadCredential, { uploadType, files: entries })
  const { method, files = [] } = answer ?? {}
  if (files.length !== entries.length) throw defaultError('上传凭证数量不一致')
  return entries.map((entry, index) => {
    const { uploadUrl, objectKey } = files[index] ?? {}
    if (!uploadUrl || !objectKey) throw defaultError('上传凭证无效')
    return { uploadType, entry, method: method || 'PUT', uploadUrl, objectKey }
  })
}

/** Answers the key under which the file lies in the storage. */
export async function fillPlace(place: StoragePlace, localPath: string, options: PutOptions): Promise<string> {
  const put = async ({ uploadUrl, method, objectKey }: StoragePlace) => {
    await putLocalFile(uploadUrl, method, localPath, options)
    return objectKey
  }
  try {
    return await put(place)
  } catch (failure) {
    // A computer that slept in the meantime finds its address expired.
    if (!(failure instanceof ApiError && failure.backendCode === 403)) throw failure
    const [renewed = place] = await askForPlaces(place.uploadType, [place.entry])
    return put(renewed)
  }
}
