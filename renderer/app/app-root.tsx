import { Suspense, useEffect } from 'react'
import { AuthProvider, useAuth } from '../account/auth-provider'
import { LocaleProvider, useI18n } from '../i18n/locale'
import { FeedbackDialog } from '../shell/feedback/feedback-dialog'
import { TitleBarHandlersProvider } from '../shell/title-bar/handlers'
import { TaskCenterProvider } from '../task-center/task-center-provider'
import { InstantTipLayer } from '../ui/kit/instant-tip'
import { ServiceCheck } from '../ui/kit/use-retry-while-seen'
import { ToastProvider } from '../ui/toast/toast'
import { AppShell } from './app-shell'
import { AppCloseConfirmDialog } from './dialogs/app-close-confirm-dialog'

const isServiceThere = async () => (await window.cloud.stats()).ok

export function AppRoot() {
  return (
    <Suspense>
      <LocaleProvider>
        <SystemLanguage />
        <ToastProvider>
          <AuthProvider>
            <TaskCenterProvider>
              <TitleBarHandlersProvider>
                <ServiceCheck value={isServiceThere}>
                  <AppShell />
                </ServiceCheck>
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

/** The system's dialogs speak as the pages do. */
function SystemLanguage() {
  const { locale } = useI18n()
  useEffect(() => window.api.setLanguage(locale), [locale])
  return null
}

/** A report that was begun ends with its login. */
function SessionFeedback() {
  const { session } = useAuth()
  return <FeedbackDialog key={session?.userId} />
}
