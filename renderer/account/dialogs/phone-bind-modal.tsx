import type { FormEvent } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { Field } from '../../ui/kit/field'
import { useAuth } from '../auth-provider'
import { CodeInput, PhoneInput } from '../code-field'
import { usePhoneProof } from '../use-phone-proof'
import { useSubmit } from '../use-submit'
import { BlockingDialog } from './blocking-dialog'

export function PhoneBindModal() {
  return useAuth().needsPhoneBind ? <PhoneBinding /> : null
}

function PhoneBinding() {
  const { t } = useI18n()
  const { bindPhone, logout } = useAuth()
  const { busy, submit } = useSubmit()
  const { phone, code, phoneField, codeField, isComplete } = usePhoneProof('bind', {
    sent: t('phoneBind.codeSent'),
    phoneFirst: t('phoneBind.invalidPhoneFirst'),
    phoneMissing: t('phoneBind.invalidPhone'),
    codeMissing: t('phoneBind.codeRequired'),
  })

  const bind = (event: FormEvent) => {
    event.preventDefault()
    if (isComplete()) void submit(() => bindPhone(phone, code), t('phoneBind.bindSuccess'))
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
            <PhoneInput {...phoneField} placeholder={t('phoneBind.phonePlaceholder')} data-testid="phone-bind-phone" />
          </Field>
          <Field label={t('phoneBind.codeLabel')}>
            <CodeInput
              {...codeField}
              placeholder={t('phoneBind.codePlaceholder')}
              data-testid="phone-bind-code"
              sendLabel={t('phoneBind.getCode')}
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
