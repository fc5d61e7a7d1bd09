// The diagnostic log: one file a day, one JSON object a line. Writing never waits and never fails.
import { accessSync, constants, existsSync } from 'node:fs'
import { appendFile, chmod, mkdir, readdir, rm } from 'node:fs/promises'
import path from 'node:path'
import { desktop } from './desktop'

export const APP_LOG_MAX_DAYS = 3
const QUEUE_CAP = 200
const LOG_FILE = /^(\d{4}-\d{2}-\d{2})\.log$/

const digits = (value: number, length = 2) => String(value).padStart(length, '0')
export const localDate = (time = new Date()) =>
  `${digits(time.getFullYear(), 4)}-${digits(time.getMonth() + 1)}-${digits(time.getDate())}`
export const localTime = (time = new Date()) =>
  `${localDate(time)} ${digits(time.getHours())}:${digits(time.getMinutes())}:${digits(time.getSeconds())}.${digits(time.getMilliseconds(), 3)}`

const queue: string[] = []
/** Set once the folder stands; lines wait in the queue before that. */
let openFolder: string | undefined
let flushing: Promise<void> | undefined

export function writeAppLog(record: Record<string, unknown>): void {
  if (queue.length === QUEUE_CAP) queue.shift()
  queue.push(`${toLine(record)}\n`)
  void flushAppLogQueue()
}

function toLine(record: Record<string, unknown>): string {
  const ts = localTime()
  try {
    return JSON.stringify({ ts, ...record })
  } catch {
    return JSON.stringify({ ts, kind: 'error', message: 'log serialize failed' })
  }
}

/** Resolves when every line queued so far is in its file, or was dropped because it could not be written. */
export function flushAppLogQueue(): Promise<void> {
  if (!flushing && openFolder && queue.length) flushing = flush(openFolder)
  return flushing ?? Promise.resolve()
}

async function flush(folder: string): Promise<void> {
  do {
    const file = path.join(folder, `${localDate()}.log`)
    await appendFile(file, queue.splice(0).join('')).catch(() => undefined)
  } while (queue.length)
  flushing = undefined
}

let logFolder: string | undefined
export function getAppLogDir(): string {
  const besideProgram = path.join(placeOfProgram(), 'logs')
  logFolder ??= mayWriteIn(besideProgram) ? besideProgram : path.join(desktop().folders.userData, 'logs')
  return logFolder
}

/** A program that was installed for several users lies where most of them may not write. */
function mayWriteIn(folder: string): boolean {
  try {
    accessSync(existsSync(folder) ? folder : path.dirname(folder), constants.W_OK)
    return true
  } catch {
    return false
  }
}

function placeOfProgram(): string {
  if (!desktop().packaged) return process.cwd()
  const program = path.dirname(process.execPath)
  return process.platform === 'darwin' ? path.resolve(program, '../../..') : program
}

export async function openAppLogFolder(): Promise<string> {
  const folder = getAppLogDir()
  await mkdir(folder, { recursive: true, mode: 0o700 }).catch(() => undefined)
  await chmod(folder, 0o700).catch(() => undefined)
  openFolder = folder
  return folder
}

export async function initAppLog(): Promise<void> {
  await pruneAppLogs(await openAppLogFolder())
  await flushAppLogQueue()
}

/** The log files of a folder, oldest first; nothing when it can't be read. */
export async function listAppLogs(folder: string): Promise<string[]> {
  const names = await readdir(folder).catch(() => [])
  return names.filter((name) => LOG_FILE.test(name)).sort()
}

export function shouldPruneLogFile(name: string, today: Date, days: number): boolean {
  const [, date] = LOG_FILE.exec(name) ?? []
  const firstKept = new Date(today.getFullYear(), today.getMonth(), today.getDate() - (days - 1))
  return date !== undefined && date < localDate(firstKept)
}

export async function pruneAppLogs(folder: string): Promise<string[]> {
  const old = (await listAppLogs(folder)).filter((name) => shouldPruneLogFile(name, new Date(), APP_LOG_MAX_DAYS))
  const deletions = await Promise.allSettled(old.map((name) => rm(path.join(folder, name))))
  return old.filter((_name, index) => deletions[index]?.status === 'fulfilled')
}
