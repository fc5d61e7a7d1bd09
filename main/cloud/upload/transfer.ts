import type { CloudUploadType } from '../../../common/records/cloud'
import { cancellable } from '../../tasks/waiting'
import { extensionOf } from '../media-kinds'
import type { AssetKeys, DerivedAssets } from './derived-assets'
import type { PreparedFile } from './prepare-file'
import { askForPlaces, fillPlace, type StoragePlace } from './storage'

interface Transfer {
  uploadType: CloudUploadType
  isCancelled(): boolean
  onProgress(fraction: number): void
  workDirs: (string | undefined)[]
}

/** Sends a file and, beside it, the pictures that show it. */
export async function transferFile(file: PreparedFile, transfer: Transfer): Promise<AssetKeys & { objectKey: string }> {
  const { assets } = file
  const pictures = (assets?.uses ?? []).map((use) => ({ ext: 'webp', use }))
  const entry = { ext: extensionOf(file.fileName), use: 'file' } as const
  const [place, ...besides] = await askForPlaces(transfer.uploadType, [entry, ...pictures])
  return cancellable(transfer.isCancelled, async (cancel) => {
    const failed = new AbortController()
    const signal = AbortSignal.any([cancel, failed.signal])
    const onProgress = (sent: number, total: number) => transfer.onProgress(sent / total)
    const sending = fillPlace(place as StoragePlace, file.path, { signal, onProgress })
    const showing = assets ? sendAssets(assets, besides, signal, transfer.workDirs) : Promise.resolve({})
    const [objectKey, keys] = await allOrFirstFailure(failed, [sending, showing])
    return { objectKey, ...keys }
  })
}

async function sendAssets(
  assets: DerivedAssets,
  places: StoragePlace[],
  signal: AbortSignal,
  workDirs: Transfer['workDirs'],
): Promise<AssetKeys> {
  const { paths, workDir, describe } = await assets.make()
  workDirs.push(workDir)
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
