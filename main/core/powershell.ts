import { execFile } from 'node:child_process'
import { promisify } from 'node:util'

const TIMEOUT_MS = 25_000
const execute = promisify(execFile)

/** Runs a script and answers its standard output. */
export async function runPowerShell(script: string): Promise<string> {
  const encoded = Buffer.from(script, 'utf16le').toString('base64')
  const { stdout } = await execute(
    'powershell.exe',
    ['-NoProfile', '-NonInteractive', '-ExecutionPolicy', 'Bypass', '-EncodedCommand', encoded],
    { windowsHide: true, timeout: TIMEOUT_MS, maxBuffer: 16 * 1024 * 1024 },
  )
  return stdout
}

/** PowerShell ends a text at typographic single quotes as well. */
export const quotePowerShell = (value: string): string => `'${value.replace(/['\u2018-\u201b]/g, '$&$&')}'`
