// Plain JavaScript, since the set-up looks for a browser before anything is built.
import { existsSync } from 'node:fs'
import { homedir } from 'node:os'
import path from 'node:path'

const WINDOWS = ['Microsoft\\Edge\\Application\\msedge.exe', 'Google\\Chrome\\Application\\chrome.exe']
const MAC = ['Google Chrome', 'Microsoft Edge', 'Chromium']
const LINUX = [
  'google-chrome-stable',
  'google-chrome',
  'microsoft-edge-stable',
  'microsoft-edge',
  'chromium',
  'chromium-browser',
]

function places() {
  if (process.platform === 'win32')
    return ['ProgramFiles(x86)', 'ProgramFiles', 'LOCALAPPDATA'].flatMap((name) => {
      const folder = process.env[name]
      return folder ? WINDOWS.map((program) => path.win32.join(folder, program)) : []
    })
  if (process.platform === 'darwin')
    return MAC.flatMap((name) =>
      ['/Applications', path.join(homedir(), 'Applications')].map((folder) =>
        path.join(folder, `${name}.app`, 'Contents', 'MacOS', name),
      ),
    )
  const folders = (process.env.PATH ?? '').split(path.delimiter).filter(Boolean)
  return LINUX.flatMap((name) => folders.map((folder) => path.join(folder, name)))
}

export const findBrowser = () => [process.env.QUORIX_BROWSER, ...places()].find((file) => file && existsSync(file))
