import { chmodSync, existsSync, lstatSync, mkdirSync, readFileSync, rmSync } from 'node:fs'
import { homedir } from 'node:os'
import path from 'node:path'
import { dataFolder } from './data-folder.mjs'

/** Linux keeps translated folder names in a file, in lines such as XDG_DOWNLOAD_DIR="$HOME/下载". */
function namedDownloads(): string | undefined {
  const file = path.join(process.env.XDG_CONFIG_HOME || path.join(homedir(), '.config'), 'user-dirs.dirs')
  if (process.platform !== 'linux' || !existsSync(file)) return undefined
  const [, name] = /^XDG_DOWNLOAD_DIR="(.+)"$/m.exec(readFileSync(file, 'utf8')) ?? []
  return name?.replace('$HOME', homedir())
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
  downloads: namedDownloads() ?? path.join(homedir(), 'Downloads'),
})
