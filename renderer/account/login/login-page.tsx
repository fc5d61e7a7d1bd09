import { Smartphone } from 'lucide-react'
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { TITLE_BAR_HEIGHT } from '../../../common/window-look'
import { useI18n } from '../../i18n/locale'
import { setTitleBarTheme } from '../../shell/title-bar/caption-overlay'
import { Button } from '../../ui/kit/button'
import { WechatIcon } from '../../ui/kit/own-icons'
import { useToast } from '../../ui/toast/toast'
import { cardLeft, FIRST_CARD_LEFT } from './card-left'
import { LoginAgreementCheckbox } from './login-agreement'
import './login-page.css'
import { usePhoneProof } from '../use-phone-proof'
import { useSubmit } from '../use-submit'
import { PhoneLogin } from './phone-login'
import { WechatLogin } from './wechat-login'

export function LoginPage({ onLoggedIn }: { onLoggedIn?: () => void }) {
  const { t } = useI18n()
  const { toast } = useToast()
  const page = useRef<HTMLElement>(null)
  const left = useCardLeft(page)
  const [method, setMethod] = useState<'wechat' | 'phone'>('wechat')
  // Held here, so that a look at the other way in loses neither the fields nor the seconds that are left.
  const proof = usePhoneProof('login', {
    sent: t('login.codeSent'),
    phoneFirst: t('login.needPhone'),
    phoneMissing: t('login.invalidPhone'),
    codeMissing: t('login.needCode'),
  })
  const [agreed, setAgreed] = useState(true)
  const { busy, submit } = useSubmit()
  useEffect(() => {
    setTitleBarTheme('transparent', TITLE_BAR_HEIGHT)
    return () => setTitleBarTheme('light')
  }, [])

  const login = {
    busy,
    /** Asks for the consent when it is missing. */
    mayLogIn: () => {
      if (!agreed) toast(t('login.agreeTermsFirst'))
      return agreed
    },
    logIn: async (request: () => Promise<void>, describe?: (failure: string) => string) => {
      const done = await submit(request, t('login.success'), describe)
      if (done) onLoggedIn?.()
      return done
    },
  }
  const byPhone = method === 'phone'
  return (
    <main ref={page} className="login" data-testid="login-page">
      <div className="login__drag" />
      <section className="login__card" style={{ left }}>
        <h1>
          {!byPhone && <WechatIcon size={26} className="login__wechat" />}
          {t(byPhone ? 'login.welcome' : 'login.wechatScan')}
        </h1>
        <div className="login__way">
          {byPhone ? (
            <PhoneLogin login={login} proof={proof} onWechatNeeded={() => setMethod('wechat')} />
          ) : (
            <WechatLogin login={login} />
          )}
        </div>
        <LoginAgreementCheckbox agreed={agreed} onChange={setAgreed} />
        <p className="login__or">{t('login.otherMethods')}</p>
        <Button
          variant="secondary"
          size="lg"
          className="w-full"
          data-testid={byPhone ? 'login-method-wechat' : 'login-method-phone'}
          onClick={() => setMethod(byPhone ? 'wechat' : 'phone')}
        >
          {byPhone ? <WechatIcon size={18} className="login__wechat" /> : <Smartphone className="i" />}
          {t(byPhone ? 'login.wechatLogin' : 'login.phoneLogin')}
        </Button>
      </section>
    </main>
  )
}

function useCardLeft(page: RefObject<HTMLElement | null>): number {
  const [left, setLeft] = useState(FIRST_CARD_LEFT)
  useLayoutEffect(() => {
    const element = page.current
    if (!element) return
    const measure = () => {
      const { clientWidth, clientHeight } = element
      if (clientWidth && clientHeight) setLeft(cardLeft(clientWidth, clientHeight))
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [page])
  return left
}
