import { readFileSync } from 'node:fs'
import path from 'node:path'
import { desktop } from '../../core/desktop'
import { appCacheDir, type Machine } from '../machine'

const DEFAULT_NAME = 'Quorix-updater'

/** The build may name it, in the file that it puts beside its resources. */
function updaterCacheDirName(): string {
  try {
    const settings = readFileSync(path.join(desktop().folders.resources, 'app-update.yml'), 'utf8')
    const [, name = ''] = /^updaterCacheDirName:[^\S\n]*(\S+)/m.exec(settings) ?? []
    return name.replace(/^["']|["']$/g, '') || DEFAULT_NAME
  } catch {
    return DEFAULT_NAME
  }
}

/** Where packages lie until they are installed. */
export const updaterCacheDir = (machine: Machine): string => path.join(appCacheDir(machine), updaterCacheDirName())
