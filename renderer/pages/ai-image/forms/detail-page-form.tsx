import { useI18n } from '../../../i18n/locale'
import { DETAIL_PAGE_COUNTS } from '../codes'
import { aiImageFormCache, createDetailPageState, useCachedFormState } from '../form-cache'
import { AiImageUploader } from '../images/ai-image-uploader'
import type { AiImageFormProps } from '../submit-request'
import { FormFrame } from './form-frame'
import { PRODUCT_IMAGES } from './form-images'
import { FormSection } from './form-section'
import { InstructionField } from './instruction-field'
import { ColorSchemePicker, CountOptionGrid, LanguageGrid, SizeOptionGrid } from './option-controls'
import { detailPageRequest } from './task-requests'
import { useImageUnderstanding } from './use-image-understanding'
import { useProductSubmit } from './use-product-submit'

const form = aiImageFormCache[3]
const FILLED = ['productName', 'instruction'] as const
const SIZES = [0, 1, 2]

export function DetailPageForm(props: AiImageFormProps) {
  const { t } = useI18n()
  const state = useCachedFormState(form)
  const { images, instruction } = state
  const understanding = useImageUnderstanding(3, form, FILLED)
  const submit = useProductSubmit(form, detailPageRequest, createDetailPageState, props)
  const isReady = images.length > 0 && !images.some(({ uploading }) => uploading) && instruction.trim() !== ''
  const label = t('aiImage.field.instruction')
  return (
    <FormFrame
      category={3}
      busy={state.submission !== null}
      disabled={!isReady}
      disabledReason={t('aiImage.tip.needTextAndImages')}
      onGenerate={() => submit(3)}
    >
      <FormSection
        label={t('aiImage.field.sourceImages', { max: PRODUCT_IMAGES[3].max })}
        required
        onReset={() => form.fill(createDetailPageState())}
      >
        <AiImageUploader images={images} slots={PRODUCT_IMAGES[3]} pickerCacheKey="ai-image:3" />
      </FormSection>
      <FormSection label={label} required>
        <InstructionField
          form={form}
          value={instruction}
          label={label}
          placeholder="aiImage.field.detailPlaceholder"
          understanding={understanding}
        />
      </FormSection>
      <FormSection label={t('aiImage.field.size')} required>
        <SizeOptionGrid codes={SIZES} value={state.sizeCode} onChange={(sizeCode) => form.set({ sizeCode })} />
      </FormSection>
      <FormSection label={t('aiImage.field.language')} required>
        <LanguageGrid value={state.languageCode} onChange={(languageCode) => form.set({ languageCode })} />
      </FormSection>
      <FormSection label={t('aiImage.field.colors')} required>
        <ColorSchemePicker
          value={state.colorSchemeCode}
          onChange={(colorSchemeCode) => form.set({ colorSchemeCode })}
        />
      </FormSection>
      <FormSection label={t('aiImage.field.count')} required>
        <CountOptionGrid
          counts={DETAIL_PAGE_COUNTS}
          value={state.generateCount}
          onChange={(generateCount) => form.set({ generateCount })}
        />
      </FormSection>
    </FormFrame>
  )
}
