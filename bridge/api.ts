import { message, plain, push } from './member'

export const api = {
  toggleMaximize: plain<() => { maximized: boolean }>('window:toggleMaximize'),
  setTitleBarOverlay:
    plain<(overlay: { color: string; symbolColor: string; height?: number }) => void>('window:setTitleBarOverlay'),
  /** As the pages name it; the system's dialogs follow. */
  setLanguage: message<string>('app:language'),
  /** What the window keeps of pages that are out of sight may go. */
  spareMemory: message('window:spare-memory'),
  /** `ask` false: run the hooks before quitting without asking the user. */
  onCloseRequest: push<{ ask: boolean }>('app:close-request'),
  closeDialogShown: message('app:close-shown'),
  respondClose: message<boolean>('app:close-response'),
}
