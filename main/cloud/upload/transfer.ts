import type { CloudUploadType } from '../../../common/records/cloud'
import { cancelledError } from '../failures'
import { extensionOf } from '../media-kinds'
import type { AssetKeys, DerivedAssets } from './derived-assets'
import type { PreparedFile } from './prepare-file'
import { StoragePlaces } from './storage'

const CANCEL_CHECK_MS = 200

interface Transfer {
  uploadType: CloudUploadType
  isCancelled(): boolean
  onProgress(fraction: number): void
  workDirs: (string | undefined)[]
}

/** Sends a file and, beside it, the pictures that show it. */
export async function transferFile(file: PreparedFile, transfer: Transfer): Promise<AssetKeys & { objectKey: string }> {
  const { assets } = file
  const places = await StoragePlaces.open(transfer.uploadType, [
    { ext: extensionOf(file.fileName), use: 'file' },
    ...(assets?.uses ?? []).map((use) => ({ ext: 'webp', use })),
  ])
  return untilCancelled(transfer.isCancelled, async (stop) => {
    const onProgress = (sent: number, total: number) => transfer.onProgress(sent / total)
    const sending = places.fill(0, file.path, { signal: stop.signal, onProgress })
    const showing = assets ? sendAssets(assets, places, stop.signal, transfer.workDirs) : Promise.resolve({})
    const [objectKey, keys] = await allOrFirstFailure(stop, [sending, showing])
    return { objectKey, ...keys }
  })
}

async function sendAssets(
  assets: DerivedAssets,
  places: StoragePlaces,
  signal: AbortSignal,
  workDirs: Transfer['workDirs'],
): Promise<AssetKeys> {
  const { paths, workDir, describe } = await assets.make()
  workDirs.push(workDir)
  signal.throwIfAborted()
  const wanted = paths.slice(0, assets.uses.length)
  return describe(await Promise.all(wanted.map((path, index) => places.fill(index + 1, path, { signal }))))
}

/** A transfer that hangs must notice a cancel too, so the flag is looked at in between. */
async function untilCancelled<T>(isCancelled: () => boolean, work: (stop: AbortController) => Promise<T>): Promise<T> {
  const stop = new AbortController()
  const timer = setInterval(() => isCancelled() && stop.abort(cancelledError()), CANCEL_CHECK_MS)
  try {
    return await work(stop)
  } finally {
    clearInterval(timer)
  }
}

/** The first failure stops the others; it is thrown when all have ended, so that none is left at work in removed folders. */
async function allOrFirstFailure<T extends unknown[]>(
  stop: AbortController,
  works: { [K in keyof T]: Promise<T[K]> },
): Promise<T> {
  for (const work of works) work.catch((failure) => stop.abort(failure))
  await Promise.allSettled(works)
  stop.signal.throwIfAborted()
  return (await Promise.all(works)) as T
}
