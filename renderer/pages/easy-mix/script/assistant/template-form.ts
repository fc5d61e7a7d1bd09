// What a script template is filled with.
import { clamp } from '../../../../../common/numbers'
import { isRecord } from '../../../../../common/values'
import { translate } from '../../../../i18n/translate'

export type TemplateCategory = 'local' | 'ecommerce'

export const TEMPLATE_FIELD_LIMITS = {
  businessName: 30,
  mainProduct: 30,
  location: 50,
  audience: 100,
  features: 100,
  keyword: 100,
}
export type TemplateField = keyof typeof TEMPLATE_FIELD_LIMITS

const TEMPLATE_FIELDS = Object.keys(TEMPLATE_FIELD_LIMITS) as TemplateField[]
export const REQUIRED_TEMPLATE_FIELDS = ['businessName', 'mainProduct', 'features'] as const
export const MOST_TEMPLATE_SHOTS = 30
export const MOST_TEMPLATE_LINES = 10

/** `name` is what the service knows the template by. */
export const AI_SCRIPT_TEMPLATES = {
  local: [
    { id: 'food', name: '美食探店', text: 'scriptAssistant.food', hint: 'scriptAssistant.foodHint' },
    { id: 'multi', name: '多场景脚本', text: 'scriptAssistant.multi', hint: 'scriptAssistant.multiHint' },
    { id: 'xiaohongshu', name: '小红书通用', text: 'scriptAssistant.notes', hint: 'scriptAssistant.notesHint' },
  ],
  ecommerce: [
    { id: 'beauty', name: '美妆安利', text: 'scriptAssistant.beauty', hint: 'scriptAssistant.beautyHint' },
    { id: 'short', name: '电商短视频', text: 'scriptAssistant.short', hint: 'scriptAssistant.shortHint' },
    { id: 'grass', name: '小红书种草', text: 'scriptAssistant.grass', hint: 'scriptAssistant.grassHint' },
  ],
} as const
export type AiScriptTemplate = (typeof AI_SCRIPT_TEMPLATES)[TemplateCategory][number]

export interface TemplateForm {
  form: Record<TemplateField, string>
  tab: TemplateCategory
  templateId: string
  /** As typed. */
  templateShotCount: string
  templateLineCount: string
}

export const templateFormKey = (taskId: number) => `lumivast:script-ai-template-form:${taskId}`

export function readTemplateForm(stored: Record<string, unknown>): TemplateForm {
  const fields = isRecord(stored.form) ? stored.form : {}
  const tab = stored.tab === 'ecommerce' ? 'ecommerce' : 'local'
  const text = (value: unknown, otherwise = '') => (typeof value === 'string' ? value : otherwise)
  return {
    form: Object.fromEntries(TEMPLATE_FIELDS.map((field) => [field, text(fields[field])])) as TemplateForm['form'],
    tab,
    templateId: text(stored.templateId, AI_SCRIPT_TEMPLATES[tab][0].id),
    templateShotCount: text(stored.templateShotCount, '1'),
    templateLineCount: text(stored.templateLineCount, '1'),
  }
}

export const toTemplateCount = (typed: string, most: number): number => clamp(Number(typed) || 1, 1, most)

export const missingTemplateFields = ({ form }: TemplateForm): TemplateField[] =>
  REQUIRED_TEMPLATE_FIELDS.filter((field) => !form[field].trim())

export const chosenTemplate = ({ tab, templateId }: TemplateForm): AiScriptTemplate =>
  AI_SCRIPT_TEMPLATES[tab].find(({ id }) => id === templateId) ?? AI_SCRIPT_TEMPLATES[tab][0]

export function templateRequest(filled: TemplateForm) {
  return {
    templateName: chosenTemplate(filled).name,
    category: filled.tab,
    ...filled.form,
    shotCount: toTemplateCount(filled.templateShotCount, MOST_TEMPLATE_SHOTS),
    lineCount: toTemplateCount(filled.templateLineCount, MOST_TEMPLATE_LINES),
  }
}

/** What the user is shown to have asked. */
export function templateQuestion(filled: TemplateForm): string {
  const { shotCount, lineCount } = templateRequest(filled)
  const { form } = filled
  const question = translate('scriptAssistant.templateRequest', {
    template: translate(chosenTemplate(filled).text),
    business: form.businessName.trim(),
    product: form.mainProduct.trim(),
    shots: shotCount,
    lines: lineCount,
  })
  const wishes = (['location', 'audience', 'features', 'keyword'] as const).flatMap((field) => {
    const text = form[field].trim()
    return text ? translate('scriptAssistant.wish', { label: translate(`scriptAssistant.${field}`), text }) : []
  })
  return [question, ...wishes].join('\n')
}

const featureParts = (features: string) => features.split(/[；;]/).map((part) => part.trim())
export const hasFeature = (features: string, chip: string): boolean => featureParts(features).includes(chip.trim())

export function addFeature(features: string, chip: string): string {
  if (hasFeature(features, chip)) return features
  return (features.trim() ? `${features}；${chip}` : chip).slice(0, TEMPLATE_FIELD_LIMITS.features)
}
