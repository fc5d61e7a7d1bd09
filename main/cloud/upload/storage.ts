// Presigned places in the object storage.

import { defaultError } from '../../../common/errors'
import type { CloudUploadType } from '../../../common/records/cloud'
import { postJson } from '../../core/backend-client'
import { type PutOptions, putLocalFile } from '../../core/presigned-put'
import { DRIVE_API } from '../paths'

export interface StorageEntry {
  /** The file's ending, without the dot. */
  ext: string
  use: 'file' | 'cover' | 'sprite' | 'wave'
}
interface Place {
  uploadUrl: string
  objectKey: string
}

/** Asks for places for several files at once, and fills them one by one. */
export class StoragePlaces {
  readonly #uploadType: CloudUploadType
  readonly #entries: StorageEntry[]
  #places: Place[] = []
  #method = 'PUT'

  private constructor(uploadType: CloudUploadType, entries: StorageEntry[]) {
    this.#uploadType = uploadType
    this.#entries = entries
  }

  static async open(uploadType: CloudUploadType, entries: StorageEntry[]): Promise<StoragePlaces> {
    const places = new StoragePlaces(uploadType, entries)
    places.#places = await places.#ask(entries)
    return places
  }

  async #ask(files: StorageEntry[]): Promise<Place[]> {
    const answer = await postJson<{ method?: string; files?: Place[] } | null>(DRIVE_API.uploadCredential, {
      uploadType: this.#uploadType,
      files,
    })
    const places = answer?.files ?? []
    if (places.length !== files.length) throw defaultError('上传凭证数量不一致')
    if (places.some((place) => !place?.uploadUrl || !place.objectKey)) throw defaultError('上传凭证无效')
    this.#method = answer?.method || 'PUT'
    return places
  }

  /** Answers the key under which the file lies in the storage. */
  async fill(index: number, localPath: string, options: PutOptions): Promise<string> {
    const entry = this.#entries[index]
    const place = this.#places[index]
    if (!entry || !place) throw defaultError('上传凭证数量不一致')
    try {
      await putLocalFile(place.uploadUrl, this.#method, localPath, options)
      return place.objectKey
    } catch (failure) {
      if (!isExpired(failure)) throw failure
    }
    // A computer that slept in between finds its address expired.
    const [renewed] = await this.#ask([entry])
    if (!renewed) throw defaultError('上传凭证无效')
    await putLocalFile(renewed.uploadUrl, this.#method, localPath, options)
    return renewed.objectKey
  }
}

const isExpired = (failure: unknown) => failure instanceof Error && failure.message.startsWith('上传失败 HTTP 403')
