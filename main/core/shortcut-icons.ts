// Windows keeps a shortcut's old picture after an update; this gives installed shortcuts the current one.
import { createHash } from 'node:crypto'
import { copyFile, mkdir, readFile } from 'node:fs/promises'
import path from 'node:path'
import { writeAppLog } from './app-log'
import { desktop } from './desktop'
import { quotePowerShell, runPowerShell } from './powershell'

export interface WindowsSystem {
  platform: NodeJS.Platform
  executable: string
  env: NodeJS.ProcessEnv
  run(script: string): Promise<string>
}
interface Shortcut {
  path: string
  target: string
  icon: string
}

const ICON_FILE = /\.(?:ico|png|exe|dll)$/i
const ICON_LOCATION = /^(?:"([^"]*)"|([^,]*?))(?:,\s*-?\d+)?$/
const thisSystem: WindowsSystem = {
  platform: process.platform,
  executable: process.execPath,
  env: process.env,
  run: runPowerShell,
}
let checked = false

export async function ensureWindowsShortcutIcon(system = thisSystem): Promise<void> {
  if (checked) return
  checked = true
  if (system.platform !== 'win32' || !desktop().packaged) return
  try {
    writeAppLog({ kind: 'shortcut-icon', ...(await repairShortcuts(system)) })
  } catch (failure) {
    const message = failure instanceof Error ? failure.message : String(failure)
    writeAppLog({ kind: 'shortcut-icon', event: 'failed', message })
  }
}

async function repairShortcuts(system: WindowsSystem): Promise<object> {
  const shipped = path.join(desktop().folders.resources, 'app-icons/shortcut.ico')
  const bytes = await readFile(shipped).catch((failure) => failure.code as string)
  if (typeof bytes === 'string')
    return { event: 'skipped', reason: bytes === 'ENOENT' ? 'bundled icon missing' : 'bundled icon unreadable' }

  const md5 = md5Of(bytes)
  const icon = path.join(desktop().folders.userData, 'shortcut-icons', `${md5}.ico`)
  await mkdir(path.dirname(icon), { recursive: true })
  if ((await md5OfFile(icon)) !== md5) await copyFile(shipped, icon)

  const all = await listShortcuts(system)
  const own = all.filter(({ target }) => target.toLowerCase() === system.executable.toLowerCase())
  if (!own.length) return { event: 'ok', matched: 0, md5 }
  const current = await Promise.all(own.map((shortcut) => shows(shortcut, icon, md5)))
  const stale = own.filter((_shortcut, index) => !current[index])
  if (stale.length) await system.run(applyScript(stale, icon))
  const counts = { matched: own.length, changed: stale.length, md5 }
  return stale.length ? { event: 'updated', ...counts, icon } : { event: 'ok', ...counts }
}

async function shows(shortcut: Shortcut, icon: string, md5: string): Promise<boolean> {
  const file = iconFileOf(shortcut.icon)
  return file !== undefined && (file.toLowerCase() === icon.toLowerCase() || (await md5OfFile(file)) === md5)
}

/** The file that an icon location such as `C:\a.exe,0` names. */
export function iconFileOf(location: string): string | undefined {
  const whole = location.trim()
  const [, quoted, bare] = ICON_LOCATION.exec(whole) ?? []
  const file = (quoted ?? bare ?? whole).trim()
  return ICON_FILE.test(file) ? file : undefined
}

const md5Of = (bytes: Uint8Array) => createHash('md5').update(bytes).digest('hex')
const md5OfFile = async (file: string) => {
  const bytes = await readFile(file).catch(() => undefined)
  return bytes && md5Of(bytes)
}

async function listShortcuts({ env, run }: WindowsSystem): Promise<Shortcut[]> {
  const text = (await run(listScript(env))).trim()
  const plain = (encoded: unknown) => Buffer.from(String(encoded ?? ''), 'base64').toString()
  try {
    const found: unknown = text ? JSON.parse(text) : []
    const rows = (Array.isArray(found) ? found : [found]) as Record<'p' | 't' | 'i', unknown>[]
    return rows.map(({ p, t, i }) => ({ path: plain(p), target: plain(t), icon: plain(i) }))
  } catch {
    return []
  }
}

const SILENT = `$ErrorActionPreference = 'SilentlyContinue'
$ProgressPreference = 'SilentlyContinue'
$shell = New-Object -ComObject WScript.Shell`

/** Texts travel as Base64: the console's code page would spoil Chinese paths. */
function listScript(env: NodeJS.ProcessEnv): string {
  const startMenu = 'Microsoft\\Windows\\Start Menu\\Programs'
  const inside = (folder: string, ...rest: string[]) => quotePowerShell(path.win32.join(folder, ...rest))
  const roaming = env.APPDATA ?? ''
  const places = [
    ["[Environment]::GetFolderPath('Desktop')", 0],
    [inside(env.PUBLIC || 'C:\\Users\\Public', 'Desktop'), 0],
    [inside(roaming, startMenu), 2],
    [inside(env.ProgramData || 'C:\\ProgramData', startMenu), 2],
    [inside(roaming, 'Microsoft\\Internet Explorer\\Quick Launch\\User Pinned\\TaskBar'), 0],
  ]
  return `${SILENT}
function Encode($text) { [Convert]::ToBase64String([Text.Encoding]::UTF8.GetBytes([string]$text)) }
$places = @(${places.map(([folder, depth]) => `@{ Folder = ${folder}; Depth = ${depth} }`).join(', ')})
$rows = @(foreach ($place in $places) {
  if (Test-Path -LiteralPath $place.Folder) {
    Get-ChildItem -LiteralPath $place.Folder -Filter *.lnk -File -Recurse -Depth $place.Depth | ForEach-Object {
      $link = $shell.CreateShortcut($_.FullName)
      @{ p = (Encode $_.FullName); t = (Encode $link.TargetPath); i = (Encode $link.IconLocation) }
    }
  }
})
ConvertTo-Json -Compress -InputObject $rows`
}

const applyScript = (shortcuts: Shortcut[], icon: string) => `${SILENT}
foreach ($file in @(${shortcuts.map((shortcut) => quotePowerShell(shortcut.path)).join(', ')})) {
  if (Test-Path -LiteralPath $file) {
    $link = $shell.CreateShortcut($file)
    $link.IconLocation = ${quotePowerShell(`${icon},0`)}
    $link.Save()
  }
}
& "$env:SystemRoot\\System32\\ie4uinit.exe" -show
Add-Type -TypeDefinition @'
using System;
using System.Runtime.InteropServices;
public static class QuorixShellRefresh {
  [DllImport("shell32.dll", CharSet = CharSet.Unicode)]
  public static extern void SHUpdateImageW(string file, int icon, uint flags, int image);
  [DllImport("shell32.dll")]
  public static extern void SHChangeNotify(int change, uint flags, IntPtr first, IntPtr second);
}
'@
[QuorixShellRefresh]::SHUpdateImageW(${quotePowerShell(icon)}, 0, 0, 0)
[QuorixShellRefresh]::SHChangeNotify(0x08000000, 0x1000, [IntPtr]::Zero, [IntPtr]::Zero)`
