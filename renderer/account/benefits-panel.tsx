import { PencilLine } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useI18n } from '../i18n/locale'
import { IconButton } from '../ui/kit/button'
import { Field } from '../ui/kit/field'
import { ProgressBar } from '../ui/kit/states'
import { TextInput } from '../ui/kit/text-fields'
import { useToast } from '../ui/toast/toast'
import './account-page.css'
import { useAuth } from './auth-provider'
import './benefits-panel.css'
import { AccountFormDialog } from './dialogs/account-form-dialog'
import { ENTERPRISE_NAME_MAX_CHARS } from './dialogs/enterprise-name-modal'
import { formatStorageUsage } from './storage-usage'
import { useSubmit } from './use-submit'

export function BenefitsPanel() {
  const { t } = useI18n()
  const { account, refresh } = useAuth()
  const [editing, setEditing] = useState(false)
  useEffect(() => void refresh(), [refresh])

  const name = account?.enterpriseName?.trim() ?? ''
  const { usedBytes = 0, quotaBytes = 0 } = account ?? {}
  const shownName = account ? name || t('benefits.unnamedEnterprise') : t('common.loading')
  return (
    <section className="account-page" data-testid="benefits-panel">
      <header>
        <h1>{t('benefits.title')}</h1>
      </header>
      <div className="card benefits">
        <div className="benefits__name">
          <h2 className="cut" title={shownName} data-testid="enterprise-name-display">
            {shownName}
          </h2>
          {account?.currentUserType === 1 && (
            <IconButton
              label={t('benefits.editEnterpriseName')}
              data-testid="edit-enterprise-name-btn"
              onClick={() => setEditing(true)}
            >
              <PencilLine className="i" />
            </IconButton>
          )}
        </div>
        <div>
          <p className="benefits__label">{t('benefits.storageUsage')}</p>
          <p className="benefits__storage num" data-testid="benefits-storage">
            {formatStorageUsage(usedBytes, quotaBytes)}
          </p>
          <ProgressBar label={t('benefits.storageUsage')} percent={quotaBytes ? (100 * usedBytes) / quotaBytes : 0} />
        </div>
      </div>
      {editing && <EnterpriseNameDialog current={name} onClose={() => setEditing(false)} />}
    </section>
  )
}

function EnterpriseNameDialog({ current, onClose }: { current: string; onClose: () => void }) {
  const { t } = useI18n()
  const { toast } = useToast()
  const { updateOwner } = useAuth()
  const { busy, submit } = useSubmit()
  const [name, setName] = useState(current)
  const save = async () => {
    const enterpriseName = name.trim()
    if (!enterpriseName) return toast(t('benefits.needEnterpriseName'))
    if (await submit(() => updateOwner({ enterpriseName }), t('benefits.enterpriseNameSaved'))) onClose()
  }
  return (
    <AccountFormDialog title={t('benefits.editEnterpriseName')} busy={busy} onClose={onClose} onSubmit={save}>
      <Field label={t('benefits.enterpriseName')}>
        <TextInput
          fullWidth
          maxLength={ENTERPRISE_NAME_MAX_CHARS}
          placeholder={t('benefits.enterpriseNamePlaceholder')}
          data-testid="edit-owner-enterprise"
          value={name}
          onChange={(event) => setName(event.target.value)}
        />
      </Field>
    </AccountFormDialog>
  )
}
