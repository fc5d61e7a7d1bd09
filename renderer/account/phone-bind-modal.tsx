import { type FormEvent, useState } from 'react'
import { useI18n } from '../shell/i18n/locale'
import { Button } from '../shell/kit/button'
import { Field } from '../shell/kit/field'
import { useToast } from '../shell/toast/toast'
import { useAuth } from './auth-provider'
import { CodeInput, PhoneInput } from './code-field'
import { BlockingDialog } from './dialogs/blocking-dialog'
import { MOBILE_PHONE_PATTERN } from './phone'
import { useSmsCode } from './use-sms-code'
import { useSubmit } from './use-submit'

export function PhoneBindModal() {
  return useAuth().needsPhoneBind ? <PhoneBinding /> : null
}

function PhoneBinding() {
  const { t } = useI18n()
  const { toast } = useToast()
  const { bindPhone, logout } = useAuth()
  const { busy, submit } = useSubmit()
  const { secondsLeft, send } = useSmsCode('bind')
  const [phone, setPhone] = useState('')
  const [code, setCode] = useState('')
  const phoneIsValid = MOBILE_PHONE_PATTERN.test(phone)

  const sendCode = () => (phoneIsValid ? send(t('phoneBind.codeSent'), phone) : toast(t('phoneBind.invalidPhoneFirst')))
  const bind = (event: FormEvent) => {
    event.preventDefault()
    if (!phoneIsValid) return toast(t('phoneBind.invalidPhone'))
    if (!code) return toast(t('phoneBind.codeRequired'))
    void submit(() => bindPhone(phone, code), t('phoneBind.bindSuccess'))
  }
  return (
    <BlockingDialog
      title={t('phoneBind.title')}
      subtitle={t('phoneBind.description')}
      busy={busy}
      data-testid="phone-bind-modal"
    >
      <form onSubmit={bind}>
        <div className="account-dialog__body">
          <Field label={t('phoneBind.phoneLabel')}>
            <PhoneInput
              value={phone}
              onChange={setPhone}
              placeholder={t('phoneBind.phonePlaceholder')}
              data-testid="phone-bind-phone"
            />
          </Field>
          <Field label={t('phoneBind.codeLabel')}>
            <CodeInput
              value={code}
              onChange={setCode}
              placeholder={t('phoneBind.codePlaceholder')}
              data-testid="phone-bind-code"
              sendLabel={t('phoneBind.getCode')}
              secondsLeft={secondsLeft}
              onSend={sendCode}
              sendTestId="phone-bind-sms"
            />
          </Field>
        </div>
        <div className="account-dialog__foot">
          <Button
            variant="secondary"
            disabled={busy}
            data-testid="phone-bind-logout"
            onClick={() => void submit(logout)}
          >
            {t('workbench.logout')}
          </Button>
          <Button type="submit" busy={busy} disabled={busy} data-testid="phone-bind-submit">
            {t(busy ? 'phoneBind.submitting' : 'phoneBind.confirm')}
          </Button>
        </div>
      </form>
    </BlockingDialog>
  )
}
