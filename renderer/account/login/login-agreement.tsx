import { useId, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { FetchedPage, PageSource } from '../../shell/fetched-page'
import { Checkbox } from '../../ui/kit/choices'
import { classNames } from '../../ui/kit/class-names'
import { Modal } from '../../ui/kit/modal'
import { useEscape } from '../../ui/kit/use-escape'
import type { LegalDocumentName } from '../legal/legal-document'

// Seldom read, and never before the page is drawn.
const legalDocument = new PageSource(async () => (await import('../legal/legal-document')).LegalDocument)

export interface LoginAgreementCheckboxProps {
  agreed: boolean
  onChange: (agreed: boolean) => void
  align?: 'center' | 'start'
  testId?: string
}

export function LoginAgreementCheckbox({
  agreed,
  onChange,
  align = 'center',
  testId = 'login-agreement',
}: LoginAgreementCheckboxProps) {
  const { t } = useI18n()
  const id = useId()
  const [open, setOpen] = useState<LegalDocumentName | null>(null)
  useEscape(() => setOpen(null), open !== null)
  const link = (name: LegalDocumentName) => (
    <button type="button" className="link" onClick={() => setOpen(name)}>
      {t(`login.${name}Link`)}
    </button>
  )
  return (
    <div className={classNames('login__agree', align === 'start' && 'is-start')}>
      <Checkbox id={id} checked={agreed} onCheckedChange={onChange} data-testid={testId} />
      <span>
        <label htmlFor={id}>{t('login.agreeBefore')}</label>
        {link('userAgreement')}
        {t('login.agreeBetween')}
        {link('privacyPolicy')}
      </span>
      <Modal open={open !== null} title={open && t(`login.${open}`)} width="640px" onClose={() => setOpen(null)}>
        {open && <FetchedPage source={legalDocument} props={{ name: open }} />}
      </Modal>
    </div>
  )
}
