import { readdir, rm, stat } from 'node:fs/promises'
import path from 'node:path'
import type { Service } from '../base/service'

const FIRST_LOOK_SECONDS = 60
const LOOK_AGAIN_SECONDS = 6 * 3600
const KEPT_MS = 24 * 3_600_000
// A feedback report names the folder of its files.
const KEYS = /\b\d+\/\d+\/[a-z]+\/[a-z0-9-]+(?:\.[a-z0-9]{1,8}\b|\/)/g

/** Uploads that were begun and never confirmed; nothing tells of them, so nobody could delete them. */
export async function removeForgotten({ store, objects }: Pick<Service, 'store' | 'objects'>): Promise<number> {
  const limit = Date.now() - KEPT_MS
  const old: string[] = []
  for (const entry of await readdir(objects.folder, { recursive: true, withFileTypes: true })) {
    const file = path.join(entry.parentPath, entry.name)
    const isUpload = /^\d+\/\d+\//.test(path.relative(objects.folder, file).replaceAll(path.sep, '/'))
    const age = entry.isFile() && isUpload && (await stat(file).catch(() => undefined))?.mtimeMs
    if (age && age < limit) old.push(file)
  }
  if (!old.length) return 0
  const named = await store.findAll(KEYS)
  const forgotten = old.filter((file) => {
    const key = path.relative(objects.folder, file).replaceAll(path.sep, '/')
    return !named.has(key) && !named.has(`${path.posix.dirname(key)}/`)
  })
  for (const file of forgotten) await rm(file, { force: true })
  return forgotten.length
}

export function watchForgottenUploads(service: Service): void {
  const look = async () => {
    await removeForgotten(service).finally(() => service.later(LOOK_AGAIN_SECONDS, look))
  }
  service.later(FIRST_LOOK_SECONDS, look)
}
