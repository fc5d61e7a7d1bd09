import { Plus, Upload, X } from 'lucide-react'
import { type SyntheticEvent, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { CloudAssetPicker } from '../../../library/asset-picker/cloud-asset-picker'
import { Button } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { HoverPopover } from '../../../ui/kit/hover-popover'
import { PictureLightbox } from '../../../ui/kit/picture-lightbox'
import { AiImageConfirmDialog } from '../ai-image-confirm-dialog'
import type { AiImageInput } from '../images/ai-image-input'
import { SlotPicture } from '../images/slot-picture'
import { useImageDrop } from '../images/use-image-drop'
import { type ImageSlots, useImageInputs } from '../images/use-image-inputs'
import './replace-upload-panel.css'
import { useRevealActive } from './use-reveal-active'

export interface ReplaceUploadPanelProps {
  title: string
  images: readonly AiImageInput[]
  slots: ImageSlots
  pickerCacheKey: string
  /** How the texts call a picture; empty where they don't. */
  badgeOf: (index: number) => string
  activeId: string | undefined
  /** Another value scrolls the marked picture into view. */
  revealKey?: string
  onActivate?: (image: AiImageInput) => void
  onLoad?: (image: AiImageInput, size: { width: number; height: number }) => void
  onReset: () => void
  /** What goes with a picture, or with all of them. */
  removeTextOf: (index: number) => string
  resetText: string
}

export function ReplaceUploadPanel(props: ReplaceUploadPanelProps) {
  const { title, images, slots, pickerCacheKey, onReset, removeTextOf, resetText } = props
  const { t, fromChinese } = useI18n()
  const inputs = useImageInputs(slots)
  const { dropClass, handlers } = useImageDrop((files) => void inputs.addFiles(files))
  const [isPicking, setPicking] = useState(false)
  const [question, setQuestion] = useState<'reset' | AiImageInput>()
  const [enlarged, setEnlarged] = useState<AiImageInput>()
  const isReset = question === 'reset'
  const removed = isReset ? undefined : question
  return (
    <section className={classNames('replace-panel', dropClass)} aria-label={title} {...handlers}>
      {images.length ? (
        <>
          <header>
            <h3>{title}</h3>
            <Button
              variant="ghost"
              size="sm"
              aria-label={t('aiImage.upload.add')}
              disabled={images.length >= slots.max}
              onClick={() => setPicking(true)}
            >
              <Plus className="i i-14" />
              {t('aiImage.add')}
            </Button>
            <Button variant="ghost" size="sm" onClick={() => setQuestion('reset')}>
              {t('aiImage.clear')}
            </Button>
          </header>
          <Slots {...props} onRemove={setQuestion} onEnlarge={setEnlarged} />
        </>
      ) : (
        <button type="button" className="replace-panel__empty" data-begins-form="" onClick={() => setPicking(true)}>
          <Upload className="i i-20" />
          <b>{title}</b>
          {t('aiImage.uploadOrPick')}
          <small>{t('aiImage.dropHint', { max: slots.max })}</small>
        </button>
      )}
      {/* Closed it keeps what was chosen, and takes what is still being uploaded. */}
      <CloudAssetPicker
        open={isPicking}
        kind="product"
        title={title}
        cacheKey={pickerCacheKey}
        maxCount={Math.max(1, slots.max - images.length)}
        onClose={() => setPicking(false)}
        onConfirm={(items) => inputs.addPicked(items)}
      />
      {question && (
        <AiImageConfirmDialog
          danger
          title={t(isReset ? 'aiImage.clearQuestion' : 'aiImage.deleteQuestion', { title })}
          description={removed ? removeTextOf(images.indexOf(removed)) : resetText}
          confirmLabel={t(isReset ? 'aiImage.clear' : 'common.delete')}
          onCancel={() => setQuestion(undefined)}
          onConfirm={() => {
            setQuestion(undefined)
            if (removed) inputs.remove(removed.id)
            else onReset()
          }}
        />
      )}
      <PictureLightbox
        src={enlarged?.previewUrl}
        name={fromChinese(enlarged?.name ?? '') || t('aiImage.picturePreview')}
        onClose={() => setEnlarged(undefined)}
      />
    </section>
  )
}

const PREVIEW_DELAY_MS = 180

interface SlotsProps extends ReplaceUploadPanelProps {
  onRemove: (image: AiImageInput) => void
  onEnlarge: (image: AiImageInput) => void
}

function Slots({
  images,
  badgeOf,
  activeId,
  revealKey = activeId,
  onActivate,
  onLoad,
  onRemove,
  onEnlarge,
}: SlotsProps) {
  const { t, fromChinese } = useI18n()
  const [previewId, setPreviewId] = useState<string>()
  const grid = useRef<HTMLUListElement>(null)
  useRevealActive(grid, revealKey)
  const measure = (image: AiImageInput) => (event: SyntheticEvent<HTMLElement>) => {
    if (!(event.target instanceof HTMLImageElement)) return
    const { naturalWidth: width, naturalHeight: height } = event.target
    if (width && height) onLoad?.(image, { width, height })
  }
  return (
    <ul ref={grid} className="replace-panel__slots scroll" onScroll={() => setPreviewId(undefined)}>
      {images.map((image, index) => {
        const badge = badgeOf(index)
        const isActive = image.id === activeId
        const picture = (
          <SlotPicture image={image}>
            {badge && (
              <span className={classNames('tag tag--film replace-slot__badge', isActive && !onActivate && 'tag--hot')}>
                {badge}
              </span>
            )}
          </SlotPicture>
        )
        return (
          <HoverPopover
            key={image.id}
            className="replace-preview"
            closeDelay={PREVIEW_DELAY_MS}
            open={previewId === image.id}
            onOpenChange={(open) => setPreviewId(open ? image.id : undefined)}
            trigger={
              <li
                className={classNames('replace-slot', isActive && 'is-active')}
                data-active={isActive || undefined}
                onLoad={measure(image)}
              >
                {onActivate ? (
                  <button
                    type="button"
                    aria-label={fromChinese(image.name)}
                    aria-pressed={isActive}
                    onClick={() => onActivate(image)}
                  >
                    {picture}
                  </button>
                ) : (
                  picture
                )}
                {!image.uploading && (
                  <button
                    type="button"
                    className="ai-slot__remove"
                    aria-label={t('aiImage.deletePicture')}
                    onClick={() => onRemove(image)}
                  >
                    <X className="i i-12" />
                  </button>
                )}
              </li>
            }
          >
            <button
              type="button"
              aria-label={t('aiImage.viewLargeOf', { name: fromChinese(image.name) })}
              onClick={() => {
                setPreviewId(undefined)
                onEnlarge(image)
              }}
            >
              <img src={image.previewUrl || undefined} alt="" draggable={false} />
            </button>
          </HoverPopover>
        )
      })}
    </ul>
  )
}
