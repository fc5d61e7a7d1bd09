import type { CloudUploadType } from '../../../common/records/cloud'
import { cancellable } from '../../core/waiting'
import { extensionOf } from '../media-kinds'
import type { AssetKeys, DrawnAssets } from './derived-assets'
import type { PreparedFile } from './prepare-file'
import { askForPlaces, fillPlace, type StoragePlace } from './storage'

interface Transfer {
  uploadType: CloudUploadType
  isCancelled(): boolean
  onProgress(fraction: number): void
  /** The pictures that show the file; they need not be ready when it is sent. */
  drawing?: Promise<DrawnAssets>
}

/** Sends a file and, beside it, the pictures that show it. */
export async function transferFile(file: PreparedFile, transfer: Transfer): Promise<AssetKeys & { objectKey: string }> {
  const pictures = (file.assets?.uses ?? []).map((use) => ({ ext: 'webp', use }))
  const entry = { ext: extensionOf(file.fileName), use: 'file' } as const
  const [place, ...besides] = await askForPlaces(transfer.uploadType, [entry, ...pictures])
  return cancellable(transfer.isCancelled, async (cancel) => {
    const failed = new AbortController()
    const signal = AbortSignal.any([cancel, failed.signal])
    const onProgress = (sent: number, total: number) => transfer.onProgress(sent / total)
    const sending = fillPlace(place as StoragePlace, file.path, { signal, onProgress })
    const showing = transfer.drawing ? sendAssets(transfer.drawing, besides, signal) : Promise.resolve({})
    const [objectKey, keys] = await allOrFirstFailure(failed, [sending, showing])
    return { objectKey, ...keys }
  })
}

async function sendAssets(
  drawing: Promise<DrawnAssets>,
  places: StoragePlace[],
  signal: AbortSignal,
): Promise<AssetKeys> {
  const { paths, describe } = await drawing
  signal.throwIfAborted()
  const sending = places.flatMap((place, index) => (paths[index] ? fillPlace(place, paths[index], { signal }) : []))
  return describe(await Promise.all(sending))
}

/** The first failure stops the others; it is thrown when all have ended, so that none is left at work in removed folders. */
async function allOrFirstFailure<T extends unknown[]>(
  failed: AbortController,
  works: { [K in keyof T]: Promise<T[K]> },
): Promise<T> {
  for (const work of works) work.catch((failure) => failed.abort(failure))
  await Promise.allSettled(works)
  failed.signal.throwIfAborted()
  return (await Promise.all(works)) as T
}
