import { existsSync, readFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import path from 'node:path'
import { dataFolder } from './data-folder.mjs'

/** Linux keeps translated folder names in a file, in lines such as XDG_DOWNLOAD_DIR="$HOME/下载". */
function namedDownloads(): string | undefined {
  const file = path.join(process.env.XDG_CONFIG_HOME || path.join(homedir(), '.config'), 'user-dirs.dirs')
  if (process.platform !== 'linux' || !existsSync(file)) return undefined
  const [, name] = /^XDG_DOWNLOAD_DIR="(.+)"$/m.exec(readFileSync(file, 'utf8')) ?? []
  return name?.replace('$HOME', homedir())
}

export const systemFolders = () => ({
  userData: dataFolder(),
  temporary: tmpdir(),
  downloads: namedDownloads() ?? path.join(homedir(), 'Downloads'),
})
