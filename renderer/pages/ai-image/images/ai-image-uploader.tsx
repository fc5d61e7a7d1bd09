import { Plus, X } from 'lucide-react'
import { useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { CloudAssetPicker } from '../../../library/asset-picker/cloud-asset-picker'
import { useIsActivePage } from '../../../shell/active-page'
import { classNames } from '../../../ui/kit/class-names'
import { isPasteOntoPage, useImagePaste } from '../../../ui/kit/use-image-paste'
import { useLatest } from '../../../ui/use-latest'
import type { AiImageInput } from './ai-image-input'
import './ai-image-uploader.css'
import { SlotPicture } from './slot-picture'
import { useImageDrop } from './use-image-drop'
import { type ImageSlots, useImageInputs } from './use-image-inputs'

export interface AiImageUploaderProps {
  images: readonly AiImageInput[]
  slots: ImageSlots
  pickerCacheKey: string
  /** Numbers on the pictures. */
  showIndex?: boolean
}

export function AiImageUploader({ images, slots, pickerCacheKey, showIndex = false }: AiImageUploaderProps) {
  const { t } = useI18n()
  const inputs = useImageInputs(slots)
  const { dropClass, handlers } = useImageDrop((files) => void inputs.addFiles(files))
  /** What a choice from the drive is for: one more picture, or another one in place of the one with this id. */
  const [picking, setPicking] = useState<{ replacedId?: string }>()
  usePagePaste(inputs)
  return (
    <>
      <div className={classNames('ai-slots', dropClass)} {...handlers} data-testid="ai-image-uploader">
        {images.map((image, index) => (
          <div key={image.id} className="ai-slot">
            <button type="button" title={image.name} onClick={() => setPicking({ replacedId: image.id })}>
              <SlotPicture image={image}>
                {showIndex && <span className="tag tag--film corner corner--tl num">{index + 1}</span>}
              </SlotPicture>
              <span className="cut">{image.name}</span>
            </button>
            {!image.uploading && (
              <button
                type="button"
                className="ai-slot__remove"
                aria-label={t('common.delete')}
                onClick={() => inputs.remove(image.id)}
              >
                <X className="i i-12" />
              </button>
            )}
          </div>
        ))}
        {images.length < slots.max && (
          <div className="ai-slot ai-slot--add">
            <button type="button" data-begins-form="" onClick={() => setPicking({})}>
              <span className="ai-slot__box">
                <ProductArt />
                <span className="ai-slot__plus">
                  <Plus className="i i-12" />
                </span>
              </span>
              <span className="cut">{t(images.length ? 'aiImage.upload.add' : 'aiImage.upload.slot')}</span>
            </button>
          </div>
        )}
      </div>
      <p className="field__note">{t('aiImage.upload.hint')}</p>
      {/* Closed it keeps what was chosen, and takes what is still being uploaded. */}
      <CloudAssetPicker
        open={picking !== undefined}
        kind="product"
        cacheKey={pickerCacheKey}
        maxCount={picking?.replacedId ? 1 : Math.max(1, slots.max - images.length)}
        onClose={() => setPicking(undefined)}
        onConfirm={(items) => inputs.addPicked(items, picking?.replacedId)}
      />
    </>
  )
}

/** The workbench stays mounted behind other pages, where a paste is not meant for it. */
function usePagePaste(inputs: ReturnType<typeof useImageInputs>) {
  const latest = useLatest(inputs)
  const [handlers] = useState(() => ({
    onFiles: (files: File[]) => void latest.current.addFiles(files),
    onNothing: () => void latest.current.addFromClipboard(),
    accepts: isPasteOntoPage,
  }))
  useImagePaste(useIsActivePage('home'), handlers)
}

const ProductArt = () => (
  <svg className="ai-slot__art" viewBox="0 0 96 96" aria-hidden="true">
    <path d="M30 34h16v-8H30zM27 40c0-4 3-6 3-6h16s3 2 3 6v34a4 4 0 0 1-4 4H31a4 4 0 0 1-4-4zM27 50h22M27 64h22M57 48h18a2 2 0 0 1 2 2v26a2 2 0 0 1-2 2H57M66 48v12" />
  </svg>
)
