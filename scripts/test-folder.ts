import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'

/** Gives each run of the tests one temporary folder for all it makes, and removes it at the end. */
export default function openTestFolder(): () => void {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-run-'))
  process.env.TMPDIR = folder
  return () => rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
}
