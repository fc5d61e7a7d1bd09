import { chmodSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'

/** Puts a shell script in front of a system program; `calls` are the arguments it was given, one line for each. */
export function fakeProgram(name: string, script = '') {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-programs-'))
  const log = path.join(folder, 'calls')
  writeFileSync(log, '')
  writeFileSync(path.join(folder, name), `#!/bin/sh\nprintf '%s\\n' "$@" >> '${log}'\n${script}\n`)
  chmodSync(path.join(folder, name), 0o755)
  const usual = process.env.PATH
  process.env.PATH = `${folder}${path.delimiter}${usual}`
  return {
    file: path.join(folder, name),
    calls: () => readFileSync(log, 'utf8').split('\n').filter(Boolean),
    remove() {
      process.env.PATH = usual
      // One that still runs may note its arguments meanwhile.
      rmSync(folder, { recursive: true, force: true, maxRetries: 10 })
    },
  }
}
