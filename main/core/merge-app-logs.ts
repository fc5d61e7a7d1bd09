import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { flushAppLogQueue, listAppLogs, localDate, openAppLogFolder } from './app-log'

const MERGE_MAX_BYTES = 32 * 1024 * 1024

/** The kept log files in one temporary file, the oldest left out when they are too large together. The caller removes file and folder. */
export async function mergeAppLogsToTempFile(maxBytes = MERGE_MAX_BYTES): Promise<string | null> {
  const folder = await openAppLogFolder()
  await flushAppLogQueue()
  const names = await listAppLogs(folder)
  const read = await Promise.all(names.map((name) => readPart(folder, name)))
  const parts = read.filter((part) => part !== undefined)
  while (parts.length > 1 && totalBytes(parts) > maxBytes) parts.shift()
  const [oldest] = parts
  if (!oldest) return null

  if (oldest.bytes.length > maxBytes) {
    const tail = oldest.bytes.subarray(-maxBytes).toString()
    oldest.bytes = Buffer.from(`\n===== truncated ${oldest.name} (tail) =====\n${tail}`)
  }
  const temporary = await mkdtemp(path.join(tmpdir(), 'lumivast-feedback-'))
  const target = path.join(temporary, `app-logs-${localDate()}.log`)
  try {
    await writeFile(target, Buffer.concat(parts.map(({ bytes }) => bytes)))
  } catch (failure) {
    await rm(temporary, { recursive: true, force: true })
    throw failure
  }
  return target
}

interface Part {
  name: string
  bytes: Buffer
}
const totalBytes = (parts: Part[]) => parts.reduce((sum, { bytes }) => sum + bytes.length, 0)

async function readPart(folder: string, name: string): Promise<Part | undefined> {
  try {
    const text = await readFile(path.join(folder, name))
    return { name, bytes: Buffer.concat([Buffer.from(`\n===== ${name} =====\n`), text]) }
  } catch {
    return undefined
  }
}
