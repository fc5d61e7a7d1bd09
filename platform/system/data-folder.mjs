// Plain JavaScript, since `npm start` needs the place before anything is built.
import { homedir } from 'node:os'
import path from 'node:path'

const NAME = 'Quorix'

export function dataFolder() {
  const { QUORIX_DATA_DIR, APPDATA, XDG_CONFIG_HOME } = process.env
  if (QUORIX_DATA_DIR) return path.resolve(QUORIX_DATA_DIR)
  const home = homedir()
  if (process.platform === 'win32') return path.join(APPDATA ?? path.join(home, 'AppData', 'Roaming'), NAME)
  if (process.platform === 'darwin') return path.join(home, 'Library', 'Application Support', NAME)
  return path.join(XDG_CONFIG_HOME || path.join(home, '.config'), NAME)
}
