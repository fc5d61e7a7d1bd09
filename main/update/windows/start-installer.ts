import { quotePowerShell } from '../../core/powershell'
import { lastInstallFile } from '../last-install'
import type { Machine } from '../machine'

const LIMIT_MS = 25_000
const QUIETLY = ['-NoProfile', '-NonInteractive', '-ExecutionPolicy', 'Bypass']

/**
 * Runs the installer unseen once the application has ended, and starts the application again: the new version, or the
 * old one when the installer has failed.
 */
export async function startInstaller(installer: string, { executable, run }: Machine): Promise<void> {
  const [program, application, outcome] = [installer, executable, lastInstallFile()].map(quotePowerShell)
  const script = `
Wait-Process -Id ${process.pid} -Timeout 180 -ErrorAction SilentlyContinue
if (Get-Process -Id ${process.pid} -ErrorAction SilentlyContinue) {
  Set-Content -LiteralPath ${outcome} -Value timeout
  exit 1
}
try { $code = (Start-Process -FilePath ${program} -ArgumentList '/S' -Wait -PassThru).ExitCode } catch { $code = 1 }
if ($code -ne 0) { Set-Content -LiteralPath ${outcome} -Value installer }
Start-Process -FilePath ${application}`
  // PowerShell does nothing without a console, and one that shares ours ends with us: this one starts another, which does
  // neither. The script travels in a variable, since long arguments do not get through.
  const start = `$env:QUORIX_INSTALL = ${quotePowerShell(script)}
Start-Process powershell.exe -WindowStyle Hidden -ArgumentList '${QUIETLY.join(' ')} -Command "Invoke-Expression $env:QUORIX_INSTALL"'`
  const encoded = Buffer.from(start, 'utf16le').toString('base64')
  await run('powershell.exe', [...QUIETLY, '-EncodedCommand', encoded], LIMIT_MS)
}
