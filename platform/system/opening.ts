import { access } from 'node:fs/promises'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { launchProgram, runProgram } from './run-program'

const OUTSIDE = ['http:', 'https:']
const FILE_MANAGER_LIMIT_MS = 3000
// xdg-open says within this time that no program takes the file.
const WATCH_MS = 2000

/** Any other address could start a program of this machine. */
export async function openExternal(address: string): Promise<void> {
  const url = new URL(address)
  if (!OUTSIDE.includes(url.protocol)) throw new Error('Only web addresses are opened outside')
  if (process.platform === 'win32') return launchProgram('rundll32.exe', ['url.dll,FileProtocolHandler', url.href])
  return launchProgram(process.platform === 'darwin' ? 'open' : 'xdg-open', [url.href], { watchMs: WATCH_MS })
}

export async function openPath(file: string): Promise<void> {
  const target = path.resolve(file)
  await access(target)
  // Without quotes it takes a comma in the path for the end of it.
  if (process.platform === 'win32') return launchProgram('explorer.exe', [`"${target}"`], { verbatim: true })
  return launchProgram(process.platform === 'darwin' ? 'open' : 'xdg-open', [target], { watchMs: WATCH_MS })
}

/** Opens the folder with the file selected. */
export async function revealInFolder(file: string): Promise<void> {
  const target = path.resolve(file)
  await access(target)
  if (process.platform === 'win32') return launchProgram('explorer.exe', [`/select,"${target}"`], { verbatim: true })
  if (process.platform === 'darwin') return launchProgram('open', ['-R', target])
  const { code } = await runProgram(
    'dbus-send',
    [
      '--session',
      '--print-reply',
      '--dest=org.freedesktop.FileManager1',
      '--type=method_call',
      '/org/freedesktop/FileManager1',
      'org.freedesktop.FileManager1.ShowItems',
      `array:string:${pathToFileURL(target).href.replaceAll(',', '%2C')}`,
      'string:',
    ],
    { timeout: FILE_MANAGER_LIMIT_MS },
  )
  if (code !== 0) await openPath(path.dirname(target))
}
