import type { PageBridge } from '../page-bridge'
import type { PageSettings } from '../page-settings'
import { openDoor } from './door'
import { defineEmbeddedView } from './embedded-view'
import { createFilePaths, nameIncomingFiles, refuseStrayFiles } from './file-paths'
import { connectMessages } from './messages'
import { sendLinksOutside } from './outside-links'
import { holdBackClose, preventZoom, reportWindow, silenceBrowserKeys, silenceBrowserMenu } from './window-habits'

/** Undefined in frames, on pages of others and on the blank page that the window starts with. */
export function startPlatform(settings: PageSettings): PageBridge | undefined {
  if (location.origin !== settings.origin || window !== window.top || location.pathname === '/boot') return undefined
  const messages = connectMessages(settings.socket)
  const paths = createFilePaths(messages.invoke)
  nameIncomingFiles(paths)
  refuseStrayFiles()
  openDoor(settings.door, paths)
  defineEmbeddedView(messages)
  sendLinksOutside(messages.send)
  holdBackClose()
  preventZoom()
  reportWindow(messages.send)
  messages.on('platform:alive', () => messages.send('platform:alive'))
  if (!settings.developing) {
    silenceBrowserKeys()
    silenceBrowserMenu()
  }
  return { system: settings.system, pathForFile: paths.pathForFile, ...messages }
}
