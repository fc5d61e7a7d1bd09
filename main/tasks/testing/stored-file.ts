import { readFileSync } from 'node:fs'
import path from 'node:path'
import { postJson } from '../../core/backend-client'

/** Puts a file into the storage as it is, and answers its address. */
export async function storeFile(file: string): Promise<string> {
  const entry = { ext: path.extname(file).slice(1), use: 'file' }
  const { files } = await postJson<{ files: { uploadUrl: string; objectKey: string }[] }>(
    '/api/cloud/upload/credential',
    { uploadType: 2, files: [entry] },
  )
  const [place = { uploadUrl: '', objectKey: '' }] = files
  await fetch(place.uploadUrl, { method: 'PUT', body: readFileSync(file) })
  return `${new URL(place.uploadUrl).origin}/${place.objectKey}`
}
