import { Clapperboard, Leaf } from 'lucide-react'
import { type Dispatch, type SetStateAction, useState } from 'react'
import { useI18n } from '../../../../i18n/locale'
import { classNames } from '../../../../ui/kit/class-names'
import { Segmented } from '../../../../ui/kit/tabs'
import { TextArea, TextInput } from '../../../../ui/kit/text-fields'
import { useOpeningFocus } from '../../../../ui/kit/use-opening-focus'
import { FeatureChips } from './feature-chips'
import { Sheet, type SheetActions, SheetField } from './sheet'
import {
  AI_SCRIPT_TEMPLATES,
  type AiScriptTemplate,
  addFeature,
  chosenTemplate,
  MOST_TEMPLATE_LINES,
  MOST_TEMPLATE_SHOTS,
  missingTemplateFields,
  REQUIRED_TEMPLATE_FIELDS,
  TEMPLATE_FIELD_LIMITS,
  type TemplateField,
  type TemplateForm,
  toTemplateCount,
} from './template-form'
import './template-sheet.css'

interface TemplateSheetProps extends SheetActions {
  filled: TemplateForm
  onChange: Dispatch<SetStateAction<TemplateForm>>
  start: () => void
}

const BADGES: Record<AiScriptTemplate['id'], typeof Leaf | string> = {
  food: '🍜',
  multi: Clapperboard,
  xiaohongshu: Leaf,
  beauty: '💄',
  short: Clapperboard,
  grass: Leaf,
}

export function TemplateSheet({ filled, onChange, start, onStarted, ...actions }: TemplateSheetProps) {
  const { form, tab } = filled
  const { t } = useI18n()
  const [missing, setMissing] = useState<readonly TemplateField[]>([])
  const first = useOpeningFocus<HTMLInputElement>()
  const change = (changes: Partial<TemplateForm>) => onChange((current) => ({ ...current, ...changes }))
  const write = (field: TemplateField, text: string) => {
    setMissing((fields) => fields.filter((other) => other !== field))
    onChange((current) => ({ ...current, form: { ...current.form, [field]: text } }))
  }
  const submit = () => {
    const fields = missingTemplateFields(filled)
    setMissing(fields)
    if (fields.length) return
    start()
    onStarted()
  }
  const isRequired = (field: TemplateField): field is (typeof REQUIRED_TEMPLATE_FIELDS)[number] =>
    REQUIRED_TEMPLATE_FIELDS.some((other) => other === field)
  const fieldProps = (field: TemplateField) => ({
    label: t(`scriptAssistant.${field}`),
    required: isRequired(field),
    used: [form[field].length, TEMPLATE_FIELD_LIMITS[field]] as const,
    error: isRequired(field) && missing.includes(field) ? t(`scriptAssistant.${field}Missing`) : undefined,
  })
  const inputProps = (field: TemplateField) => ({
    value: form[field],
    maxLength: TEMPLATE_FIELD_LIMITS[field],
    placeholder: t(`scriptAssistant.${field}Placeholder`),
    onChange: (event: { target: { value: string } }) => write(field, event.target.value),
  })
  const shortField = (field: TemplateField) => (
    <SheetField {...fieldProps(field)}>
      <TextInput fullWidth {...inputProps(field)} />
    </SheetField>
  )
  const countField = (name: 'templateShotCount' | 'templateLineCount', label: string, most: number) => (
    <SheetField label={label}>
      <TextInput
        fullWidth
        inputMode="numeric"
        value={filled[name]}
        onChange={(event) => change({ [name]: event.target.value.replace(/\D/g, '').slice(0, 2) })}
        onBlur={() => change({ [name]: String(toTemplateCount(filled[name], most)) })}
      />
    </SheetField>
  )
  return (
    <Sheet
      {...actions}
      title={t('scriptAssistant.templateTitle')}
      hint={t('scriptAssistant.templateHint')}
      closeLabel={t('scriptAssistant.templateClose')}
      submitLabel={t('scriptAssistant.generate')}
      onSubmit={submit}
    >
      <Segmented
        className="script-templates__tabs"
        label={t('scriptAssistant.templates')}
        value={tab}
        tabs={[
          { value: 'local', label: t('scriptAssistant.tabLocal') },
          { value: 'ecommerce', label: t('scriptAssistant.tabShop') },
        ]}
        onChange={(next) => change({ tab: next, templateId: AI_SCRIPT_TEMPLATES[next][0].id })}
      />
      <p className="script-sheet__note script-templates__label">{t('scriptAssistant.templates')}</p>
      <div className="script-templates">
        {AI_SCRIPT_TEMPLATES[tab].map((template) => (
          <TemplateCard
            key={template.id}
            template={template}
            isChosen={template === chosenTemplate(filled)}
            onChoose={() => change({ templateId: template.id })}
          />
        ))}
      </div>
      <SheetField {...fieldProps('businessName')}>
        <TextInput ref={first} fullWidth {...inputProps('businessName')} />
      </SheetField>
      {shortField('mainProduct')}
      {tab === 'local' && shortField('location')}
      {tab === 'local' && shortField('audience')}
      <SheetField {...fieldProps('features')}>
        <TextArea rows={2} {...inputProps('features')} />
      </SheetField>
      <FeatureChips filled={filled} onAdd={(chip) => write('features', addFeature(form.features, chip))} />
      {tab === 'ecommerce' && (
        <SheetField {...fieldProps('keyword')}>
          <TextArea rows={2} {...inputProps('keyword')} />
        </SheetField>
      )}
      <div className="script-templates__counts">
        {countField('templateShotCount', t('scriptAssistant.shotCount'), MOST_TEMPLATE_SHOTS)}
        {countField('templateLineCount', t('scriptAssistant.lineCount'), MOST_TEMPLATE_LINES)}
      </div>
    </Sheet>
  )
}

interface TemplateCardProps {
  template: AiScriptTemplate
  isChosen: boolean
  onChoose: () => void
}

function TemplateCard({ template, isChosen, onChoose }: TemplateCardProps) {
  const { t } = useI18n()
  const Badge = BADGES[template.id]
  return (
    <button type="button" className={classNames(isChosen && 'is-active')} aria-pressed={isChosen} onClick={onChoose}>
      <i aria-hidden="true">{typeof Badge === 'string' ? Badge : <Badge className="i i-14" />}</i>
      {t(template.text)}
      <small>{t(template.hint)}</small>
    </button>
  )
}
