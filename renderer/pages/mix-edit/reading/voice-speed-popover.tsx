import { type KeyboardEvent, type ReactElement, useState } from 'react'
import { flushSync } from 'react-dom'
import { useI18n } from '../../../i18n/locale'
import { clampVoiceSpeed, MAX_VOICE_SPEED, MIN_VOICE_SPEED, VOICE_SPEED_STEP } from '../../../model/tidy/voice-speed'
import { Popover } from '../../../ui/kit/popover'
import { RangeSlider } from '../../../ui/kit/range-slider'
import { Stepper } from '../../../ui/kit/stepper'
import './voice-speed-popover.css'

export const speedLabel = (speed: number): string => `${speed.toFixed(2)}x`

interface VoiceSpeedPopoverProps {
  trigger: ReactElement
  open: boolean
  onOpenChange: (open: boolean) => void
  value: number
  onChange: (speed: number) => void
  voiceName: string
  /** Tells the popovers of the voices apart. */
  testKey: string
}

export function VoiceSpeedPopover(props: VoiceSpeedPopoverProps) {
  const { trigger, open, onOpenChange, value, onChange, voiceName, testKey } = props
  const { t } = useI18n()
  return (
    <Popover
      trigger={trigger}
      label={t('ttsPanel.speedOf', { name: voiceName })}
      align="end"
      open={open}
      onOpenChange={onOpenChange}
      className="voice-speed"
      data-testid={`mix-tts-speed-pop-${testKey}`}
    >
      <span className="voice-speed__label">{t('ttsPanel.speed')}</span>
      <RangeSlider
        min={MIN_VOICE_SPEED}
        max={MAX_VOICE_SPEED}
        step={VOICE_SPEED_STEP}
        value={value}
        onValueChange={(speed) => onChange(clampVoiceSpeed(speed))}
        aria-label={t('ttsPanel.speedOf', { name: voiceName })}
        data-testid={`mix-tts-speed-range-${testKey}`}
      />
      <SpeedField value={value} onChange={onChange} testKey={testKey} />
    </Popover>
  )
}

function SpeedField({ value, onChange, testKey }: Pick<VoiceSpeedPopoverProps, 'value' | 'onChange' | 'testKey'>) {
  const { t } = useI18n()
  const [typed, setTyped] = useState<string>()
  const commit = () => {
    const digits = (typed ?? '').replace(/[^\d.]/g, '')
    const speed = Number(digits)
    if (digits && Number.isFinite(speed)) onChange(clampVoiceSpeed(speed))
    setTyped(undefined)
  }
  const commitByKey = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key === 'Enter') event.currentTarget.blur()
  }
  return (
    <Stepper
      className="voice-speed__value num"
      aria-label={t('ttsPanel.speedValue')}
      data-testid={`mix-tts-speed-value-${testKey}`}
      value={typed ?? speedLabel(value)}
      onFocus={({ currentTarget }) => {
        // The bare number takes the place of the label first: a new text ends the selection.
        flushSync(() => setTyped(String(value)))
        currentTarget.select()
      }}
      onChange={(event) => setTyped(event.target.value)}
      onBlur={commit}
      onKeyDown={commitByKey}
      onStep={(direction) => onChange(clampVoiceSpeed(value + direction * VOICE_SPEED_STEP))}
    />
  )
}
