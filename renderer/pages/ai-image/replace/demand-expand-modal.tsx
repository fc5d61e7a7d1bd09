import { useEffect, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Modal, ModalFooter } from '../../../ui/kit/modal'
import { useEscape } from '../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import { placeCaretAtOffset } from '../../../ui/text-chips/field-text'
import type { AiImageInput } from '../images/ai-image-input'
import { FramedPicture } from '../results/picture-modal'
import './demand-expand-modal.css'
import { MentionPromptEditor } from './mention-prompt-editor'
import { type Mention, pictureName } from './mention-query'

export interface DemandExpandModalProps {
  /** What the reference image is called. */
  tab: string
  reference: AiImageInput
  mentions: readonly Mention[]
  text: string
  onClose: () => void
  onConfirm: (text: string) => void
}

/** Room for a long text, with the pictures that it speaks of in sight. */
export function DemandExpandModal({ tab, reference, mentions, text, onClose, onConfirm }: DemandExpandModalProps) {
  const { t } = useI18n()
  const [draft, setDraft] = useState(text)
  const field = useOpeningFocus<HTMLDivElement>()
  useEffect(() => {
    if (field.current) placeCaretAtOffset(field.current, field.current.textContent.length)
  }, [field])
  useEscape(onClose)
  const replacements = mentions.filter(({ number }) => number > 1)
  return (
    <Modal
      open
      title={t('aiImage.expandTitle', { tab })}
      width="min(94vw, 980px)"
      closeOnBackdrop={draft === text}
      onClose={onClose}
      footer={<ModalFooter confirmLabel={t('common.ok')} onCancel={onClose} onConfirm={() => onConfirm(draft)} />}
    >
      <div className="demand-large">
        <div className="demand-large__pictures">
          <FramedPicture
            label={t('aiImage.expandReference', { tab })}
            url={reference.previewUrl}
            missing={t('aiImage.noReference')}
          />
          <span className="field__label">{t('aiImage.replacements')}</span>
          {replacements.length ? (
            <ul>
              {replacements.map(({ number, name, previewUrl }) => (
                <li key={number} title={name}>
                  <img src={previewUrl || undefined} alt={name} draggable={false} />
                  <span className="tag tag--film corner corner--bl">{pictureName(number)}</span>
                </li>
              ))}
            </ul>
          ) : (
            <p className="field__note">{t('aiImage.noReplacements')}</p>
          )}
        </div>
        <div className="demand-large__text">
          <span className="field__label">{t('aiImage.expandDemandOf', { tab })}</span>
          <MentionPromptEditor fieldRef={field} value={draft} onChange={setDraft} mentions={mentions} />
        </div>
      </div>
    </Modal>
  )
}
