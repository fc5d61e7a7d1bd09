import type { FormEvent } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { Field } from '../../ui/kit/field'
import { useAuth } from '../auth-provider'
import { CodeInput, PhoneInput } from '../code-field'
import type { PhoneProof } from '../use-phone-proof'
import type { LoginActions } from './login-actions'

/** The backend's refusal of an account that gets in by WeChat only. */
const NEEDS_WECHAT = /微信|绑定|子账号/

interface PhoneLoginProps {
  login: LoginActions
  proof: PhoneProof
  onWechatNeeded: () => void
}

export function PhoneLogin({ login, proof, onWechatNeeded }: PhoneLoginProps) {
  const { t } = useI18n()
  const { loginOwner } = useAuth()
  const { phone, code, phoneField, codeField, isComplete } = proof

  const logIn = (event: FormEvent) => {
    event.preventDefault()
    if (!login.mayLogIn() || !isComplete()) return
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
        autoFocus
        {...phoneField}
        placeholder={t('login.phonePlaceholder')}
        aria-label={t('login.phonePlaceholder')}
      />
      <Field note={t('login.phoneAutoRegisterHint')}>
        <CodeInput
          {...codeField}
          placeholder={t('login.codePlaceholder')}
          aria-label={t('login.codePlaceholder')}
          sendLabel={t('login.getCode')}
        />
      </Field>
      <Button type="submit" size="lg" busy={login.busy} disabled={login.busy}>
        {t(login.busy ? 'login.signingIn' : 'login.signIn')}
      </Button>
    </form>
  )
}
