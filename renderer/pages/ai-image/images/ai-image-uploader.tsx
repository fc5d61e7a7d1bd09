import { X } from 'lucide-react'
import { useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { CloudAssetPicker } from '../../../library/asset-picker/cloud-asset-picker'
import { SlotArt, SlotPlus } from '../../../library/asset-picker/slot-art'
import { useIsActivePage } from '../../../shell/active-page'
import { classNames } from '../../../ui/kit/class-names'
import { isMeantForPage } from '../../../ui/kit/meant-for-page'
import { useImagePaste } from '../../../ui/kit/use-image-paste'
import { useLatest } from '../../../ui/use-latest'
import type { AiImageInput } from './ai-image-input'
import './ai-image-uploader.css'
import { SlotPicture } from './slot-picture'
import { useImageDrop } from './use-image-drop'
import { type ImageInputs, type ImageSlots, useImageInputs } from './use-image-inputs'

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
                <SlotArt kind="product" />
                <SlotPlus />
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
function usePagePaste(inputs: ImageInputs) {
  const latest = useLatest(inputs)
  const [handlers] = useState(() => ({
    onFiles: (files: File[]) => void latest.current.addFiles(files),
    onNothing: () => void latest.current.addFromClipboard(),
    accepts: isMeantForPage,
  }))
  useImagePaste(useIsActivePage('home'), handlers)
}
