import { existsSync } from 'node:fs'
import path from 'node:path'
import { objects } from '../../bridge/objects'
import { TITLE_BAR_HEIGHT } from '../../common/window-look'
import type { WindowLook } from '../../platform/desktop'
import { writeAppLog } from './app-log'
import { currentWindow, handle, listen, setCurrentWindow } from './channels'
import { CloseHandshake } from './close-handshake'
import { desktop } from './desktop'
import { registerLanguageIpc } from './language'
import { resourceFolders } from './resource-folders'

let quitting = false
let handshake: CloseHandshake | undefined
let opening: Promise<void> | undefined
let pageLoaded: (() => void) | undefined

/** Called once for each window, when its page has loaded. */
export const onPageLoaded = (listener: () => void): void => {
  pageLoaded = listener
}

/** The application ends: nobody is asked any more, but the page still gets to save. */
export function beginQuitting(): void {
  quitting = true
  handshake?.closeUnasked()
}

/** Brings the main window to the front, a new one when there is none. */
export async function showWindow(): Promise<void> {
  if (!currentWindow()) await createWindow()
  await currentWindow()?.restoreAndFocus()
}

const windowLook = (): WindowLook => ({ size: [1600, 1050], icon: resolveAppIconPath(), background: '#f0f5fe' })

/** To be called early: the shell takes longer to start than everything else. */
export const prepareWindow = (): void => desktop().prepareMainWindow(windowLook())

export function createWindow(): Promise<void> {
  opening ??= openWindow().finally(() => {
    opening = undefined
  })
  return opening
}

async function openWindow(): Promise<void> {
  const own = new CloseHandshake(() => quitting)
  const window = await desktop().openMainWindow({
    ...windowLook(),
    minimumSize: [1280, 800],
    captionOverlay: { color: '#00000000', symbolColor: '#ffffff', height: TITLE_BAR_HEIGHT },
    showAfterMs: 4000,
    developmentUrl: resolveDevelopmentUrl(process.env.QUORIX_PAGE_URL),
    mayClose: () => own.mayClose(),
  })
  handshake = own
  setCurrentWindow(window)
  own.attach(window)
  window.onFirstLoad(() => pageLoaded?.())
  window.onCrash(({ reason, exitCode }) => writeAppLog({ kind: 'crash', reason, exitCode }))
  window.onClosed(() => {
    handshake = undefined
    setCurrentWindow(undefined)
  })
}

const resolveAppIconPath = (): string | undefined =>
  resourceFolders()
    .map((folder) => path.join(folder, 'app-icons/icon.png'))
    .find((file) => existsSync(file))

/** "localhost" may name an address that the development server does not listen on. */
export const resolveDevelopmentUrl = (address: string | undefined): string | undefined =>
  address?.trim().replace(/(:\/\/)localhost(?=[:/?#]|$)/i, '$1127.0.0.1') || undefined

export function registerWindowIpc(): void {
  registerLanguageIpc()
  listen(objects.api.spareMemory, () => currentWindow()?.spareMemory())
  handle(objects.api.toggleMaximize, async () => ({ maximized: (await currentWindow()?.toggleMaximize()) ?? false }))
  handle(objects.api.setTitleBarOverlay, (_page, { color, symbolColor, height = TITLE_BAR_HEIGHT }) =>
    currentWindow()?.setCaptionOverlay({ color, symbolColor, height }),
  )
}
