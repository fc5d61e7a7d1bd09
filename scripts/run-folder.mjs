import { mkdirSync, mkdtempSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

/** Gives a run of tests or measures one folder for all that it and its programs leave behind; answers how to remove it. */
export default function openRunFolder() {
  // Each kind of tests asks; a folder inside the other makes paths too long for the browser's sockets.
  if (process.env.QUORIX_RUN_FOLDER) return async () => undefined
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-run-'))
  const settings = path.join(folder, 'settings')
  mkdirSync(settings)
  // Browsers keep crash reports among the user's settings, whatever profile they run on.
  Object.assign(process.env, { QUORIX_RUN_FOLDER: folder, TMPDIR: folder, TEMP: folder, XDG_CONFIG_HOME: settings })
  // A browser on a busy machine still writes a moment after its end, and so does an application whose test was killed.
  return () => rm(folder, { recursive: true, force: true, maxRetries: 20 })
}
