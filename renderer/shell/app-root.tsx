import { Suspense } from 'react'
import { FirstPage } from './first-page'
import { LocaleProvider } from './i18n/locale'
import { InstantTipLayer } from './kit/instant-tip'
import { ToastProvider } from './toast/toast'

export function AppRoot() {
  return (
    <Suspense>
      <LocaleProvider>
        <ToastProvider>
          <FirstPage />
          <InstantTipLayer />
        </ToastProvider>
      </LocaleProvider>
    </Suspense>
  )
}
