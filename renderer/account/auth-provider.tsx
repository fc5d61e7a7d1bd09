import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react'
import type { Bridge } from '../../bridge/objects'
import { useI18n } from '../i18n/locale'
import { useStore } from '../ui/store'
import { useToast } from '../ui/toast/toast'
import { useLatest } from '../ui/use-latest'
import { type AccountNeeds, accountNeeds } from './account-state'
import { type AuthState, AuthStore } from './auth-store'
import { useQuietRetry } from './use-quiet-retry'

export type AuthContextValue = AuthState & AccountNeeds & AuthStore['operations']

export const AuthContext = createContext<AuthContextValue | null>(null)

export interface AuthProviderProps {
  children: ReactNode
  /** After a logout, a leave, a cancelled account, and when the backend has ended the login. */
  onLoggedOut?: () => void
}

export function AuthProvider({ children, onLoggedOut }: AuthProviderProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const callback = useLatest(onLoggedOut)
  const [store] = useState(() => new AuthStore(() => callback.current?.()))
  const state = useStore(store, (known) => known)
  const sessionInvalid = useLatest(() => {
    // Whoever was at work would not know why it has gone.
    if (store.state.session) toast(t('login.ended'))
    store.loggedOut()
  })
  useEffect(() => {
    void store.operations.refresh()
    const { auth }: Partial<Bridge> = window
    return auth?.onSessionInvalid?.(() => sessionInvalid.current())
  }, [store, sessionInvalid])
  useQuietRetry(state.unconfirmed, store.operations.refresh)
  const value = useMemo(
    () => ({ ...state, ...accountNeeds(state.session, state.account), ...store.operations }),
    [state, store],
  )
  return <AuthContext value={value}>{children}</AuthContext>
}

export function useAuth(): AuthContextValue {
  const value = useContext(AuthContext)
  if (!value) throw new Error('useAuth 必须在 AuthProvider 内使用')
  return value
}
