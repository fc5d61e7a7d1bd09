/*
 * Nests the application's providers and puts the shell, the tip layer and two dialogs inside the
 * innermost one, so all four can reach each context. The order matters: a provider can use only
 * the ones around it.
 */
import { Suspense } from 'react'
import { AuthProvider } from '../account/auth-provider'
import { AppShell } from './app-shell/app-shell'
import { AppCloseConfirmDialog } from './dialogs/app-close-confirm-dialog'
import { FeedbackDialog } from './dialogs/feedback-dialog'
import { LocaleProvider } from './i18n/locale'
import { InstantTipLayer } from './kit/instant-tip'
import { TaskCenterProvider } from './task-center/task-center-provider'
import { TitleBarHandlersProvider } from './title-bar/handlers'
import { ToastProvider } from './toast/toast'

export function AppRoot() {
  // Without a fallback nothing is drawn while something inside suspends without a nearer boundary.
  return (
    <Suspense>
      <LocaleProvider>
        <ToastProvider>
          <AuthProvider>
            <TaskCenterProvider>
              <TitleBarHandlersProvider>
                <AppShell />
                <InstantTipLayer />
                <FeedbackDialog />
                <AppCloseConfirmDialog />
              </TitleBarHandlersProvider>
            </TaskCenterProvider>
          </AuthProvider>
        </ToastProvider>
      </LocaleProvider>
    </Suspense>
  )
}
