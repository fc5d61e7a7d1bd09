import { Plus } from 'lucide-react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import './voice-banner.css'

const BARS = 120
const BAR_STEP = 5
const MIDDLE = 28

/** Loud and quiet stretches, as speech has them. */
const WAVE = Array.from({ length: BARS }, (_, index) => {
  const phrase = Math.sin((Math.PI * (index + 4)) / BARS) ** 2
  const word = Math.abs(Math.sin(index * 0.42) * Math.sin(index * 0.11 + 1))
  const half = 4 + 20 * word * (0.35 + 0.65 * phrase)
  return `M${index * BAR_STEP + 1.2} ${(MIDDLE - half).toFixed(1)}v${(2 * half).toFixed(1)}`
}).join('')

export function VoiceBanner({ onClone }: { onClone: () => void }) {
  const { t } = useI18n()
  return (
    <header className="voice-banner">
      <div>
        <h1>{t('voiceClonePage.title')}</h1>
        <p>{t('voiceClonePage.subtitle')}</p>
      </div>
      <svg viewBox="0 0 600 56" preserveAspectRatio="xMidYMid slice" aria-hidden="true">
        <path className="voice-banner__wave" d={WAVE} />
        <path className="voice-banner__playhead" d="M231 2v52" />
      </svg>
      <Button size="lg" onClick={onClone}>
        <Plus className="i" />
        {t('voiceClonePage.cloneButton')}
      </Button>
    </header>
  )
}
