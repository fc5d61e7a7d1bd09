import { execFileSync } from 'node:child_process'
import { chmodSync, existsSync, lstatSync, mkdirSync, readFileSync, rmSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import path from 'node:path'
import { dataFolder } from './data-folder.mjs'

/** Linux keeps translated folder names in a file, in lines such as XDG_DOWNLOAD_DIR="$HOME/下载". */
function downloadsByName(): string | undefined {
  const file = path.join(process.env.XDG_CONFIG_HOME || path.join(homedir(), '.config'), 'user-dirs.dirs')
  if (!existsSync(file)) return undefined
  const [, name] = /^XDG_DOWNLOAD_DIR="(.+)"$/m.exec(readFileSync(file, 'utf8')) ?? []
  return name?.replace('$HOME', homedir())
}

const MOVED_FOLDERS = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders'
const MOVED_DOWNLOADS = /"\{374DE290-123F-4565-9164-39C4925E467B\}"=hex\(2\):([\da-f,\s\\]+)/i

/** Windows keeps in its registry where the user has moved the folder. Only an export of it is sure to keep Chinese names. */
function downloadsByRegistry(): string | undefined {
  const file = path.join(tmpdir(), `quorix-folders-${process.pid}.reg`)
  try {
    execFileSync('reg.exe', ['export', MOVED_FOLDERS, file, '/y'], { stdio: 'ignore', windowsHide: true })
    const [, bytes] = MOVED_DOWNLOADS.exec(readFileSync(file, 'utf16le')) ?? []
    const place = bytes && Buffer.from(bytes.replace(/[^\da-f]/gi, ''), 'hex').toString('utf16le')
    return place?.replace('\0', '').replace(/%([^%]+)%/g, (whole, name) => process.env[name] ?? whole)
  } catch {
    return undefined
  } finally {
    rmSync(file, { force: true })
  }
}

const MOVED: Partial<Record<NodeJS.Platform, () => string | undefined>> = {
  linux: downloadsByName,
  win32: downloadsByRegistry,
}

/** Makes a folder that nobody else can look into, and that leads nowhere else. */
export function openPrivateFolder(place: string): void {
  if (lstatSync(place, { throwIfNoEntry: false })?.isSymbolicLink()) rmSync(place)
  mkdirSync(place, { recursive: true, mode: 0o700 })
  const { uid } = lstatSync(place)
  if (process.getuid && uid !== process.getuid()) throw new Error(`文件夹 ${place} 属于其他用户，请删除后重试`)
  chmodSync(place, 0o700)
}

export const systemFolders = () => ({
  userData: dataFolder(),
  // The system's own is open to all users on Linux, and often lies in memory, which films would fill.
  temporary: path.join(dataFolder(), 'temporary'),
  // Looked up when it is used, which takes a moment on Windows.
  get downloads() {
    return MOVED[process.platform]?.() ?? path.join(homedir(), 'Downloads')
  },
})
