import path from 'node:path'
import { createDesktop } from '../browser-desktop'
import type { MainWindowSettings } from '../desktop'

export const TEST_WINDOW: MainWindowSettings = {
  size: [1300, 820],
  minimumSize: [1280, 800],
  background: '#f0f5fe',
  captionOverlay: { color: '#00000000', symbolColor: '#ffffff', height: 38 },
  showAfterMs: 4000,
  mayClose: () => true,
}

/** On a folder that `prepareTestFolder` filled. */
export const desktopIn = (folder: string, exit?: () => void) =>
  createDesktop({
    version: '1.2.3',
    pages: path.join(folder, 'pages'),
    bridgeScript: path.join(folder, 'bridge.js'),
    exit,
  })
