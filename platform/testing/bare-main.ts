// A main process with nothing but the desktop, for tests that end it.
import { desktopIn, TEST_WINDOW } from './bare-desktop'

const desktop = desktopIn(process.argv[2] ?? '')
const claimed = await desktop.claimSingleInstance(() => console.log('second start'))
if (!claimed) process.exit(1)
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
