import { type FormEvent, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { TextInput } from '../../ui/kit/text-fields'
import { useToast } from '../../ui/toast/toast'
import { useAuth } from '../auth-provider'
import { useSubmit } from '../use-submit'
import { BlockingDialog } from './blocking-dialog'

export const ENTERPRISE_NAME_MAX_CHARS = 64

export function EnterpriseNameModal() {
  return useAuth().needsEnterpriseName ? <EnterpriseNaming /> : null
}

function EnterpriseNaming() {
  const { t } = useI18n()
  const { toast } = useToast()
  const { updateOwner } = useAuth()
  const { busy, submit } = useSubmit()
  const [name, setName] = useState('')

  const save = (event: FormEvent) => {
    event.preventDefault()
    const enterpriseName = name.trim()
    if (!enterpriseName) return toast(t('enterpriseName.required'))
    void submit(() => updateOwner({ enterpriseName }), t('enterpriseName.saved'))
  }
  return (
    <BlockingDialog
      title={t('enterpriseName.title')}
      subtitle={t('enterpriseName.description')}
      busy={busy}
      data-testid="enterprise-name-modal"
    >
      <form onSubmit={save}>
        <div className="account-dialog__body">
          <TextInput
            fullWidth
            maxLength={ENTERPRISE_NAME_MAX_CHARS}
            placeholder={t('enterpriseName.placeholder')}
            aria-label={t('enterpriseName.placeholder')}
            data-testid="enterprise-name-input"
            value={name}
            onChange={(event) => setName(event.target.value)}
          />
        </div>
        <div className="account-dialog__foot">
          <Button type="submit" busy={busy} disabled={busy} data-testid="enterprise-name-submit">
            {t(busy ? 'enterpriseName.submitting' : 'enterpriseName.confirm')}
          </Button>
        </div>
      </form>
    </BlockingDialog>
  )
}
