import { CircleX } from 'lucide-react'
import { type ReactNode, useEffect, useId, useState } from 'react'
import type { UserVoice } from '../../../common/records/voice'
import { useI18n } from '../../i18n/locale'
import { useIsActivePage } from '../../shell/active-page'
import { Button } from '../../ui/kit/button'
import { Field } from '../../ui/kit/field'
import { Modal } from '../../ui/kit/modal'
import { RangeSlider } from '../../ui/kit/range-slider'
import { TextArea } from '../../ui/kit/text-fields'
import { useEscape } from '../../ui/kit/use-escape'
import { useOpeningFocus } from '../../ui/kit/use-opening-focus'
import { useStore } from '../../ui/store'
import { SampleSound } from './sample-sound'
import { sliderValueToSpeed, speedToSliderValue } from './speed'
import { useVoicePreview } from './use-voice-preview'
import './voice-preview-dialog.css'

export const VOICE_PREVIEW_TEXT_MAX = 2000
/** The slider's middle is as loud as the file, its end twice that. */
const MIDDLE_GAIN = 50

export interface VoicePreviewDialogProps {
  open: boolean
  voice: UserVoice | null
  onClose: () => void
  /** The voice as it is after it has read another text. Also comes when the dialog was closed meanwhile. */
  onChanged: (voice: UserVoice) => void
}

/** Lets a cloned voice read a text. Speed and loudness stay from one voice to the next. */
export function VoicePreviewDialog({ open, voice, ...dialog }: VoicePreviewDialogProps) {
  const [sound] = useState(() => new SampleSound())
  const isOnScreen = useIsActivePage('home')
  useEffect(() => {
    if (!isOnScreen) sound.pause()
  }, [isOnScreen, sound])
  return open && voice ? <OpenVoicePreview key={voice.id} voice={voice} sound={sound} {...dialog} /> : null
}

interface OpenVoicePreviewProps extends Pick<VoicePreviewDialogProps, 'onClose' | 'onChanged'> {
  voice: UserVoice
  sound: SampleSound
}

function OpenVoicePreview({ voice, sound, onClose, onChanged }: OpenVoicePreviewProps) {
  const { t, fromChinese } = useI18n()
  const textField = useOpeningFocus<HTMLTextAreaElement>()
  const preview = useVoicePreview(voice, sound, onChanged)
  const { isPlaying, speed, gain } = useStore(sound, (state) => state)
  const { text, error, isSynthesizing } = preview
  const canListen = preview.hasAudio && !isSynthesizing
  useEscape(onClose)
  return (
    <Modal
      open
      width="480px"
      title={t('voiceClonePage.preview.title')}
      onClose={onClose}
      // A click beside the dialog must not throw away what was written.
      closeOnBackdrop={!preview.isEdited && !isSynthesizing}
      footer={
        <>
          <Button variant="secondary" onClick={onClose}>
            {t('common.close')}
          </Button>
          <Button variant="secondary" disabled={!canListen || preview.isSaving} onClick={preview.download}>
            {t('voiceClonePage.preview.download')}
          </Button>
          <Button busy={isSynthesizing} disabled={isSynthesizing} onClick={preview.listen}>
            {t(
              isSynthesizing
                ? 'voiceClonePage.preview.synthesizing'
                : isPlaying
                  ? 'voiceClonePage.preview.playing'
                  : 'voiceClonePage.preview.listen',
            )}
          </Button>
        </>
      }
    >
      <Field
        label={t('voiceClonePage.preview.textLabel')}
        note={<span className="num">{`${[...text].length} / ${VOICE_PREVIEW_TEXT_MAX}`}</span>}
        className="voice-preview__text"
      >
        <TextArea
          ref={textField}
          rows={4}
          maxLength={VOICE_PREVIEW_TEXT_MAX}
          value={text}
          onChange={(event) => preview.setText(event.target.value)}
        />
      </Field>
      <div className="voice-preview__sliders">
        <Slider
          label={t('voiceClonePage.preview.speed')}
          value={speedToSliderValue(speed)}
          shown={Number(speed.toFixed(2))}
          disabled={!canListen}
          onChange={(value) => sound.setSpeed(sliderValueToSpeed(value))}
        />
        <Slider
          label={t('voiceClonePage.preview.volume')}
          value={gain * MIDDLE_GAIN}
          shown={Math.round(gain * 100)}
          disabled={!canListen}
          onChange={(value) => sound.setGain(value / MIDDLE_GAIN)}
        />
      </div>
      {error && (
        <p className="field__error voice-preview__error" role="alert">
          <CircleX className="i i-14" />
          {fromChinese(error)}
        </p>
      )}
    </Modal>
  )
}

interface SliderProps {
  label: string
  value: number
  shown: ReactNode
  disabled: boolean
  onChange: (value: number) => void
}

function Slider({ label, value, shown, disabled, onChange }: SliderProps) {
  const id = useId()
  return (
    <div className="voice-preview__slider">
      <label htmlFor={id}>{label}</label>
      <RangeSlider
        id={id}
        value={Math.round(value)}
        aria-valuetext={String(shown)}
        disabled={disabled}
        onValueChange={onChange}
      />
      <span className="num">{shown}</span>
    </div>
  )
}
