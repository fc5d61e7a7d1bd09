import { Suspense } from 'react'
import { AuthProvider, useAuth } from '../account/auth-provider'
import { LocaleProvider } from '../i18n/locale'
import { FeedbackDialog } from '../shell/feedback/feedback-dialog'
import { TitleBarHandlersProvider } from '../shell/title-bar/handlers'
import { TaskCenterProvider } from '../task-center/task-center-provider'
import { InstantTipLayer } from '../ui/kit/instant-tip'
import { ToastProvider } from '../ui/toast/toast'
import { AppShell } from './app-shell'
import { AppCloseConfirmDialog } from './dialogs/app-close-confirm-dialog'

export function AppRoot() {
  return (
    <Suspense>
      <LocaleProvider>
        <ToastProvider>
          <AuthProvider>
            <TaskCenterProvider>
              <TitleBarHandlersProvider>
                <AppShell />
                <InstantTipLayer />
                <SessionFeedback />
                <AppCloseConfirmDialog />
              </TitleBarHandlersProvider>
            </TaskCenterProvider>
          </AuthProvider>
        </ToastProvider>
      </LocaleProvider>
    </Suspense>
  )
}

/** A report that was begun ends with its login. */
function SessionFeedback() {
  const { session } = useAuth()
  return <FeedbackDialog key={session?.userId} />
}
