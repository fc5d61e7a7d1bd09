import { quotePowerShell } from '../../core/powershell'
import { lastInstallFile } from '../last-install'
import type { Machine } from '../machine'

/**
 * Runs the installer unseen once the application has ended, and starts the application again: the new version, or the
 * old one when the installer has failed.
 */
export function startInstaller(installer: string, { executable, launch }: Machine): Promise<void> {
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
  const encoded = Buffer.from(script, 'utf16le').toString('base64')
  const quietly = ['-NoProfile', '-NonInteractive', '-WindowStyle', 'Hidden', '-ExecutionPolicy', 'Bypass']
  return launch('powershell.exe', [...quietly, '-EncodedCommand', encoded])
}
