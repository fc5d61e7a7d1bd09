import { useId, useState } from 'react'
import type { TtsVoice } from '../../../../common/records/voice'
import { useI18n } from '../../../i18n/locale'
import { clampVoiceSpeed } from '../../../model/tidy/voice-speed'
import { Button } from '../../../ui/kit/button'
import { Modal } from '../../../ui/kit/modal'
import { SettingsSwitch } from '../../../ui/kit/settings-switch'
import { TextInput } from '../../../ui/kit/text-fields'
import { useEscape } from '../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import { loadTtsVoices } from '../../../voice/tts-client'
import { type BatchPreviewChoice, variantCap, variantCountOf } from './batch-preview-choice'
import './batch-preview-dialog.css'
import { VoiceChoice } from './voice-choice'

export interface BatchPreviewDialogProps {
  open: boolean
  /** How many different films the timeline gives. */
  maxVariantCount?: number
  defaults?: BatchPreviewChoice
  /** At which the voices of the timeline speak. */
  trackSpeed?: number
  onClose: () => void
  onConfirm: (choice: BatchPreviewChoice) => void
  loadVoices?: () => Promise<TtsVoice[]>
}

const loadCatalogVoices = async () => (await loadTtsVoices()).voices

/** The last step before the variants: how many, and in which voices. Begins afresh each time it opens. */
export const BatchPreviewDialog = ({ open, ...dialog }: BatchPreviewDialogProps) =>
  open ? <OpenBatchPreviewDialog {...dialog} /> : null

function OpenBatchPreviewDialog(props: Omit<BatchPreviewDialogProps, 'open'>) {
  const { maxVariantCount, defaults, trackSpeed, onClose, onConfirm, loadVoices = loadCatalogVoices } = props
  const { t } = useI18n()
  const cap = variantCap(maxVariantCount)
  const speed = clampVoiceSpeed(trackSpeed)
  const [hasVoices, setHasVoices] = useState(defaults?.voiceEnabled === true)
  const [voiceIds, setVoiceIds] = useState<readonly number[]>(defaults?.voiceIds ?? [])
  const [countText, setCountText] = useState(String(cap))
  const countId = useId()
  const countField = useOpeningFocus<HTMLInputElement>()
  useEscape(onClose)

  const confirm = () =>
    onConfirm({
      variantCount: variantCountOf(countText, cap),
      voiceEnabled: hasVoices,
      voiceIds: [...voiceIds],
      voiceSpeeds: Object.fromEntries(voiceIds.map((id) => [id, speed])),
    })

  return (
    <Modal
      open
      appearance="dark"
      width="600px"
      className="batch-preview"
      title={t('batchPreview.title')}
      onClose={onClose}
      footer={
        <>
          <Button variant="secondary" data-testid="batch-preview-cancel" onClick={onClose}>
            {t('common.cancel')}
          </Button>
          <Button data-testid="batch-preview-confirm" onClick={confirm}>
            {t('common.ok')}
          </Button>
        </>
      }
    >
      <div data-testid="batch-preview-dialog">
        <div className="batch-preview__switch" data-testid="batch-preview-voice-switch">
          <div>
            <h3>{t('batchPreview.randomVoice')}</h3>
            <p>{t('batchPreview.randomVoiceHint')}</p>
          </div>
          <span>{t('batchPreview.enableRandomVoice')}</span>
          <SettingsSwitch checked={hasVoices} onChange={setHasVoices} label={t('batchPreview.randomVoice')} />
        </div>
        <VoiceChoice
          isShown={hasVoices}
          chosen={voiceIds}
          onChange={setVoiceIds}
          speed={speed}
          loadVoices={loadVoices}
        />
        <div className="batch-preview__count">
          <label htmlFor={countId}>
            <span aria-hidden="true">*</span> {t('batchPreview.countLabel')}
          </label>
          <TextInput
            ref={countField}
            id={countId}
            type="number"
            className="num"
            min={1}
            max={cap}
            data-testid="batch-preview-count"
            value={countText}
            onFocus={(event) => event.target.select()}
            onChange={(event) => setCountText(event.target.value)}
            onEnter={confirm}
            onBlur={() => setCountText(String(variantCountOf(countText, cap)))}
          />
          <span data-testid="batch-preview-max-count">{t('batchPreview.maxCount', { count: cap })}</span>
        </div>
      </div>
    </Modal>
  )
}
