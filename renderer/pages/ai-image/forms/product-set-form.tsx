import { useI18n } from '../../../i18n/locale'
import { TextInput } from '../../../ui/kit/text-fields'
import { MAX_SCENE_TYPES } from '../codes'
import { aiImageFormCache, createProductSetState, useCachedFormState } from '../form-cache'
import { AiImageUploader } from '../images/ai-image-uploader'
import type { AiImageFormProps } from '../submit-request'
import { FormFrame } from './form-frame'
import { PRODUCT_IMAGES } from './form-images'
import { FormSection, UnderstandingMask } from './form-section'
import { InstructionField } from './instruction-field'
import { SceneTypeChecks, SizeOptionGrid } from './option-controls'
import { productSetRequest } from './task-requests'
import { useImageUnderstanding } from './use-image-understanding'
import { useProductSubmit } from './use-product-submit'
import { writtenText } from './write-text'

const form = aiImageFormCache[2]
const FILLED = ['productName', 'instruction'] as const

export function ProductSetForm(props: AiImageFormProps) {
  const { t } = useI18n()
  const { images, productName, instruction, sizeCode, sceneTypes, submission } = useCachedFormState(form)
  const understanding = useImageUnderstanding(2, form, FILLED)
  const submit = useProductSubmit(form, productSetRequest, createProductSetState, props)
  const isReady = images.length > 0 && !images.some(({ uploading }) => uploading) && productName.trim() !== ''
  const nameLabel = t('aiImage.field.productName')
  const pointsLabel = t('aiImage.field.points')
  return (
    <FormFrame
      category={2}
      busy={submission !== null}
      disabled={!isReady}
      disabledReason={t('aiImage.tip.needNameAndImages')}
      onGenerate={() => submit(2)}
    >
      <FormSection label={nameLabel} required onReset={() => form.fill(createProductSetState())}>
        <UnderstandingMask active={understanding}>
          <TextInput
            fullWidth
            data-begins-form=""
            aria-label={nameLabel}
            placeholder={t('aiImage.field.productNamePlaceholder')}
            value={productName}
            onChange={(event) => form.set(writtenText(form, 'productName', event.target.value))}
          />
        </UnderstandingMask>
      </FormSection>
      <FormSection label={t('aiImage.field.images', { max: PRODUCT_IMAGES[2].max })} required>
        <AiImageUploader images={images} slots={PRODUCT_IMAGES[2]} pickerCacheKey="ai-image:2" />
      </FormSection>
      <FormSection label={t('aiImage.field.size')} required>
        <SizeOptionGrid value={sizeCode} onChange={(code) => form.set({ sizeCode: code })} />
      </FormSection>
      <FormSection label={pointsLabel}>
        <InstructionField
          form={form}
          value={instruction}
          label={pointsLabel}
          placeholder="aiImage.field.pointsPlaceholder"
          understanding={understanding}
        />
      </FormSection>
      <FormSection label={t('aiImage.field.scenes', { max: MAX_SCENE_TYPES })} required>
        <SceneTypeChecks
          types={sceneTypes}
          onTypesChange={(types) => form.set({ sceneTypes: types.length ? types : createProductSetState().sceneTypes })}
        />
      </FormSection>
    </FormFrame>
  )
}
