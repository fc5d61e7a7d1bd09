import type { FormEvent } from 'react'
import { useI18n } from '../../shell/i18n/locale'
import { Button } from '../../shell/kit/button'
import { Field } from '../../shell/kit/field'
import { useToast } from '../../shell/toast/toast'
import { useAuth } from '../auth-provider'
import { CodeInput, PhoneInput } from '../code-field'
import type { LoginActions } from '../login-page'
import { MOBILE_PHONE_PATTERN } from '../phone'
import { useSmsCode } from '../use-sms-code'

/** The backend's refusal of an account that gets in by WeChat only. */
const NEEDS_WECHAT = /微信|绑定|子账号/

interface PhoneLoginProps {
  login: LoginActions
  phone: string
  code: string
  onPhoneChange: (phone: string) => void
  onCodeChange: (code: string) => void
  onWechatNeeded: () => void
}

export function PhoneLogin({ login, phone, code, onPhoneChange, onCodeChange, onWechatNeeded }: PhoneLoginProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const { loginOwner } = useAuth()
  const { secondsLeft, send } = useSmsCode('login')

  const sendCode = () =>
    MOBILE_PHONE_PATTERN.test(phone) ? send(t('login.codeSent'), phone) : toast(t('login.needPhone'))
  const logIn = (event: FormEvent) => {
    event.preventDefault()
    if (!login.mayLogIn()) return
    if (!MOBILE_PHONE_PATTERN.test(phone)) return toast(t('login.invalidPhone'))
    if (!code) return toast(t('login.needCode'))
    void login.logIn(
      () => loginOwner(phone, code),
      (failure) => {
        if (NEEDS_WECHAT.test(failure)) onWechatNeeded()
        return failure
      },
    )
  }
  return (
    <form className="login__phone" onSubmit={logIn}>
      <PhoneInput
        value={phone}
        onChange={onPhoneChange}
        placeholder={t('login.phonePlaceholder')}
        aria-label={t('login.phonePlaceholder')}
      />
      <Field note={t('login.phoneAutoRegisterHint')}>
        <CodeInput
          value={code}
          onChange={onCodeChange}
          placeholder={t('login.codePlaceholder')}
          aria-label={t('login.codePlaceholder')}
          sendLabel={t('login.getCode')}
          secondsLeft={secondsLeft}
          onSend={sendCode}
        />
      </Field>
      <Button type="submit" busy={login.busy} disabled={login.busy}>
        {t(login.busy ? 'login.signingIn' : 'login.signIn')}
      </Button>
    </form>
  )
}
