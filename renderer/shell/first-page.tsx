import { type FormEvent, useCallback, useEffect, useState } from 'react'
import type { Bridge } from '../../bridge/objects'
import { NETWORK_FLUCTUATION_MSG } from '../../common/errors'
import type { AuthSession } from '../../common/records/account'
import type { IpcResult } from '../../common/result'
import './first-page.css'
import { useI18n } from './i18n/locale'
import { Button } from './kit/button'
import { Field } from './kit/field'
import { useGuardedAction } from './kit/guarded-action'
import { PageLoading } from './kit/page-loading'
import { TextInput } from './kit/text-fields'
import { useToast } from './toast/toast'

const MOBILE_PHONE = /^1[3-9]\d{9}$/
const CODE_WAIT_SECONDS = 60

async function ask<Data>(request: (auth: Bridge['auth']) => Promise<IpcResult<Data>>): Promise<Data> {
  const { auth }: Partial<Bridge> = window
  if (!auth) throw new Error(NETWORK_FLUCTUATION_MSG)
  const reply = await request(auth)
  if (!reply.ok) throw new Error(reply.error)
  return reply.data
}

/** Undefined while the saved login is still being read, null without one. */
function useSession() {
  const [session, setSession] = useState<AuthSession | null>()
  useEffect(() => {
    ask((auth) => auth.getSession()).then(setSession, () => setSession(null))
    const { auth }: Partial<Bridge> = window
    return auth?.onSessionInvalid(() => setSession(null)) as (() => void) | undefined
  }, [])
  return [session, setSession] as const
}

export function FirstPage() {
  const [session, setSession] = useSession()
  if (session === undefined) return <PageLoading testId="auth-boot" />
  return (
    <main className="first-page">
      <section className="first-page__card">
        {session?.token ? (
          <Account session={session} onLoggedOut={() => setSession(null)} />
        ) : (
          <PhoneLogin onLoggedIn={setSession} />
        )}
      </section>
    </main>
  )
}

function Account({ session, onLoggedOut }: { session: AuthSession; onLoggedOut: () => void }) {
  const { t } = useI18n()
  const { toastError } = useToast()
  const { runGuarded } = useGuardedAction()
  const logOut = () =>
    runGuarded(async () => {
      try {
        await ask((auth) => auth.logout())
        onLoggedOut()
      } catch (failure) {
        toastError(failure)
      }
    })
  return (
    <>
      <h1>{session.nickname || session.wxNickname || session.enterpriseName || session.phone}</h1>
      <Button variant="secondary" size="lg" className="w-full" onClick={logOut}>
        {t('workbench.logout')}
      </Button>
    </>
  )
}

function useCountdown() {
  const [seconds, setSeconds] = useState(0)
  useEffect(() => {
    if (!seconds) return
    const timer = window.setTimeout(() => setSeconds(seconds - 1), 1000)
    return () => window.clearTimeout(timer)
  }, [seconds])
  return [seconds, useCallback(() => setSeconds(CODE_WAIT_SECONDS), [])] as const
}

const digits = (text: string, most: number) => text.replace(/\D/g, '').slice(0, most)

function PhoneLogin({ onLoggedIn }: { onLoggedIn: (session: AuthSession) => void }) {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  const { runGuarded } = useGuardedAction()
  const [phone, setPhone] = useState('')
  const [code, setCode] = useState('')
  const [busy, setBusy] = useState(false)
  const [wait, startWait] = useCountdown()

  const sendCode = () =>
    runGuarded(async () => {
      if (!MOBILE_PHONE.test(phone)) return toast(t('login.needPhone'))
      try {
        await ask((auth) => auth.sendSms({ scene: 'login', phone }))
        startWait()
        toast(t('login.codeSent'))
      } catch (failure) {
        toastError(failure)
      }
    })
  const logIn = (event: FormEvent) => {
    event.preventDefault()
    void runGuarded(async () => {
      if (!MOBILE_PHONE.test(phone)) return toast(t('login.invalidPhone'))
      if (!code) return toast(t('login.needCode'))
      setBusy(true)
      try {
        onLoggedIn(await ask((auth) => auth.login({ loginType: 1, phone, code })))
        toast(t('login.success'))
      } catch (failure) {
        toastError(failure)
        setBusy(false)
      }
    })
  }
  return (
    <form onSubmit={logIn}>
      <h1>{t('login.welcome')}</h1>
      <TextInput
        fullWidth
        type="tel"
        autoComplete="tel"
        placeholder={t('login.phonePlaceholder')}
        aria-label={t('login.phonePlaceholder')}
        value={phone}
        onChange={(event) => setPhone(digits(event.target.value, 11))}
      />
      <Field note={t('login.phoneAutoRegisterHint')}>
        <div className="first-page__code">
          <TextInput
            inputMode="numeric"
            autoComplete="one-time-code"
            placeholder={t('login.codePlaceholder')}
            aria-label={t('login.codePlaceholder')}
            value={code}
            onChange={(event) => setCode(digits(event.target.value, 6))}
          />
          <Button variant="secondary" size="lg" disabled={wait > 0} onClick={sendCode}>
            {wait > 0 ? t('login.countdown', { count: wait }) : t('login.getCode')}
          </Button>
        </div>
      </Field>
      <Button type="submit" size="lg" className="w-full" busy={busy} disabled={busy}>
        {t(busy ? 'login.signingIn' : 'login.signIn')}
      </Button>
    </form>
  )
}
