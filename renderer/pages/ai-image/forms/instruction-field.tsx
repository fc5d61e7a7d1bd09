import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import { TextArea } from '../../../ui/kit/text-fields'
import type { FormCache, ProductForm } from '../form-cache'
import { UnderstandingMask } from './form-section'
import { writtenText } from './write-text'

export interface InstructionFieldProps<Form extends ProductForm> {
  form: FormCache<Form>
  value: string
  label: string
  placeholder: I18nKey
  understanding: boolean
}

export function InstructionField<Form extends ProductForm>(props: InstructionFieldProps<Form>) {
  const { form, value, label, placeholder, understanding } = props
  const { t } = useI18n()
  return (
    <UnderstandingMask active={understanding}>
      <TextArea
        rows={5}
        aria-label={label}
        placeholder={t(placeholder)}
        value={value}
        onChange={(event) => form.set(writtenText(form, 'instruction', event.target.value))}
      />
    </UnderstandingMask>
  )
}
