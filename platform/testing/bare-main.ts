// A main process with nothing but the desktop, for tests that end it.
import { spawn } from 'node:child_process'
import { endWithApplication } from '../system/end-with-application'
import { desktopIn, TEST_WINDOW } from './bare-desktop'

const folder = process.argv[2] ?? ''
const desktop = desktopIn(folder)
const claimed = await desktop.claimSingleInstance(() => console.log('second start'))
if (!claimed) process.exit(1)
endWithApplication(spawn(process.execPath, ['-e', 'setInterval(() => undefined, 1000)', folder, 'work']))
desktop.onAllWindowsClosed(() => desktop.quit())
desktop.onQuitting(() => console.log('quitting'))
const window = await desktop.openMainWindow({
  ...TEST_WINDOW,
  mayClose: () => {
    setTimeout(() => window.close(), 200)
    console.log('asked')
    return false
  },
})
window.onFirstLoad(() => console.log('ready'))
