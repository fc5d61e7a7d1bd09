import { useI18n } from '../../../i18n/locale'
import { Segmented } from '../../../ui/kit/tabs'
import { TextArea } from '../../../ui/kit/text-fields'
import { HOT_COVER_GROUP_COUNTS } from '../codes'
import { aiImageFormCache, type HotCoverFormState, useCachedFormState } from '../form-cache'
import { AiImageUploader } from '../images/ai-image-uploader'
import type { AiImageFormProps } from '../submit-request'
import { emptiedCover } from './emptied-cover'
import { FormFrame } from './form-frame'
import { BATCH_IMAGES, PRODUCT_IMAGES } from './form-images'
import { FormSection, UnderstandingMask } from './form-section'
import './hot-cover-form.css'
import { InstructionField } from './instruction-field'
import { CountOptionGrid, SizeOptionGrid } from './option-controls'
import { hotCoverRequest } from './task-requests'
import { useBatchSubmit } from './use-batch-submit'
import { useBatchUnderstanding } from './use-batch-understanding'
import { useImageUnderstanding } from './use-image-understanding'
import { useProductSubmit } from './use-product-submit'

const form = aiImageFormCache[1]
const FILLED = ['instruction'] as const

function canGenerate({ mode, images, instruction, batchImages, batchInstructions }: HotCoverFormState): boolean {
  const shown = mode === 'batch' ? batchImages : images
  const texts = mode === 'batch' ? batchImages.map(({ id }) => batchInstructions[id] ?? '') : [instruction]
  return shown.length > 0 && !shown.some(({ uploading }) => uploading) && texts.every((text) => text.trim())
}

export function HotCoverForm(props: AiImageFormProps) {
  const { t } = useI18n()
  const state = useCachedFormState(form)
  const isBatch = state.mode === 'batch'
  const slots = isBatch ? BATCH_IMAGES : PRODUCT_IMAGES[1]
  const understanding = useImageUnderstanding(1, form, FILLED, !isBatch)
  const submit = useProductSubmit(form, hotCoverRequest, emptiedCover, props)
  const submitBatch = useBatchSubmit(props)
  const label = t('aiImage.field.instruction')
  return (
    <FormFrame
      category={1}
      busy={state.submission !== null}
      disabled={!canGenerate(state)}
      disabledReason={t('aiImage.tip.needTextAndImages')}
      onGenerate={() => (isBatch ? submitBatch() : submit(1))}
    >
      <Segmented
        label={t('aiImage.mode')}
        value={state.mode}
        onChange={(mode) => form.set({ mode, reuseTaskIds: [] })}
        tabs={[
          { value: 'single', label: t('aiImage.mode.single') },
          { value: 'batch', label: t('aiImage.mode.batch') },
        ]}
      />
      <FormSection
        label={t(isBatch ? 'aiImage.field.batchImages' : 'aiImage.field.images', { max: slots.max })}
        required={!isBatch}
        onReset={() => form.fill(emptiedCover(state))}
      >
        <AiImageUploader
          key={state.mode}
          images={slots.read()}
          slots={slots}
          pickerCacheKey="ai-image:1"
          showIndex={isBatch}
        />
      </FormSection>
      {isBatch ? (
        <BatchInstructions {...state} />
      ) : (
        <FormSection label={label} required>
          <InstructionField
            form={form}
            value={state.instruction}
            label={label}
            placeholder="aiImage.field.coverPlaceholder"
            understanding={understanding}
          />
        </FormSection>
      )}
      <FormSection label={t('aiImage.field.size')} required>
        <SizeOptionGrid value={state.sizeCode} onChange={(sizeCode) => form.set({ sizeCode })} />
      </FormSection>
      {!isBatch && (
        <FormSection label={t('aiImage.field.groups')} required>
          <CountOptionGrid
            counts={HOT_COVER_GROUP_COUNTS}
            value={state.generateCount}
            onChange={(generateCount) => form.set({ generateCount })}
          />
        </FormSection>
      )}
    </FormFrame>
  )
}

function BatchInstructions({ batchImages, batchInstructions }: HotCoverFormState) {
  const { t } = useI18n()
  const readId = useBatchUnderstanding(batchImages)
  if (!batchImages.length)
    return (
      <FormSection label={t('aiImage.field.instruction')} required>
        <p className="field__note">{t('aiImage.field.batchNote')}</p>
      </FormSection>
    )
  return batchImages.map(({ id, previewUrl }, index) => {
    const label = t('aiImage.field.productText', { n: index + 1 })
    return (
      <div key={id} className="batch-text">
        <img src={previewUrl || undefined} alt="" draggable={false} />
        <FormSection label={label} required>
          <UnderstandingMask active={id === readId}>
            <TextArea
              aria-label={label}
              placeholder={t('aiImage.field.batchPlaceholder')}
              value={batchInstructions[id] ?? ''}
              onChange={({ target }) =>
                form.set({ batchInstructions: { ...form.state.batchInstructions, [id]: target.value } })
              }
            />
          </UnderstandingMask>
        </FormSection>
      </div>
    )
  })
}
