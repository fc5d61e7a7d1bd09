import { Download, X } from 'lucide-react'
import { type CSSProperties, type KeyboardEvent, type ReactNode, useMemo, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { VariantPlayer } from '../../../playback/variant-player/variant-player'
import { Button } from '../../../ui/kit/button'
import { Modal } from '../../../ui/kit/modal'
import { RangeSlider, type RangeSliderProps } from '../../../ui/kit/range-slider'
import { useEscape } from '../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import { useStore } from '../../../ui/store'
import { useHeldSlider } from '../controls/use-held-slider'
import { bgmGainOf, voiceGainOf } from '../document/export-config'
import type { EasyMixVariant } from './easy-mix-variant'
import type { TaskVariants } from './task-variants'
import './variant-preview-modal.css'
import { retimeEasyMixVariant } from './mix-levels'
import {
  EASY_MIX_MAX_VOICE_SPEED,
  EASY_MIX_MIN_VOICE_SPEED,
  EASY_MIX_VOICE_SPEED_STEP,
  formatVoiceSpeed,
  snapEasyMixVoiceSpeed,
} from './voice-speed'

const PLAYER_NODE = { id: 'mix-variant-preview-modal-player', name: 'preview-modal', cornerRadius: 0 }

interface VariantPreviewModalProps {
  variant: EasyMixVariant
  poster?: string
  /** Width over height. */
  ratio: number
  pageKey: string
  variants: TaskVariants
  onClose: () => void
}

/** One variant, played with the levels that all of them will have. */
export function VariantPreviewModal({ variant, poster, ratio, pageKey, variants, onClose }: VariantPreviewModalProps) {
  const { t } = useI18n()
  const { exporting, exportFolderPath, exportConfig, mixVoiceSpeed: voiceSpeed } = useStore(variants, (made) => made)
  const { voiceVolume, bgmVolume } = exportConfig
  const [hold, setHold] = useState({ isHeld: false, restarts: false })
  useEscape(onClose)
  const stage = useOpeningFocus<HTMLDivElement>()
  const [toggles, setToggles] = useState(0)
  const toggleBySpace = (event: KeyboardEvent) => {
    if (event.key !== ' ' || event.target !== event.currentTarget) return
    event.preventDefault()
    setToggles(toggles + 1)
  }
  const shown = useMemo(
    () => (voiceSpeed === null ? variant : retimeEasyMixVariant(variant, voiceSpeed)),
    [variant, voiceSpeed],
  )
  const hasMusic = Boolean(variant.bgmClips?.length)
  const held = {
    onHold: () => setHold({ isHeld: true, restarts: false }),
    onRelease: (hasChanged: boolean) => setHold({ isHeld: false, restarts: hasChanged }),
  }
  return (
    <Modal
      open
      hideHeader
      appearance="dark"
      width="max-content"
      className="easy-mix-player"
      title={t('easyMixPreviewPane.comboTitle', { index: variant.index })}
      testId="mix-variant-preview-modal"
      onClose={onClose}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the player inside has a button for it */}
      <div
        ref={stage}
        tabIndex={-1}
        className="easy-mix-player__stage"
        onKeyDown={toggleBySpace}
        style={{ '--ratio': ratio, '--widest': ratio > 1.05 ? '640px' : '440px' } as CSSProperties}
      >
        <VariantPlayer
          node={PLAYER_NODE}
          sy={1}
          mode="composition"
          variant={shown}
          poster={poster}
          contentAspectRatio={ratio}
          fillContainer
          chrome="below"
          allowFullscreen={false}
          autoPlay
          voiceGain={voiceGainOf(voiceVolume)}
          bgmGain={bgmGainOf(bgmVolume)}
          // An export has its own dialogs above this one.
          holdPlayback={hold.isHeld || exporting || exportFolderPath !== ''}
          restartOnHoldRelease={hold.restarts}
          activityPageKey={pageKey}
          toggleRequest={{ requestId: toggles }}
        />
      </div>
      <aside className="easy-mix-player__panel" data-testid="mix-variant-preview-volumes">
        <button type="button" className="ui-modal__close" aria-label={t('common.close')} onClick={onClose}>
          <X className="i i-18" />
        </button>
        <section>
          <h3>{t('variantPreview.voiceGroup')}</h3>
          <Fact label={t('variantPreview.voiceNameLabel')} testId="mix-variant-preview-voice-name">
            {variant.voiceName || t('variantPreview.voiceUnselected')}
          </Fact>
          <Level
            {...held}
            label={t('variantPreview.speedLabel')}
            value={snapEasyMixVoiceSpeed(shown.voiceSpeed)}
            format={formatVoiceSpeed}
            range={{
              min: EASY_MIX_MIN_VOICE_SPEED,
              max: EASY_MIX_MAX_VOICE_SPEED,
              step: EASY_MIX_VOICE_SPEED_STEP,
              'aria-label': t('variantPreview.speedLabel'),
            }}
            testId="mix-variant-preview-voice-speed"
            onChange={variants.setMixVoiceSpeed}
          />
          <Level
            {...held}
            label={t('variantPreview.volumeLabel')}
            value={voiceVolume}
            range={{ 'aria-label': t('variantPreview.voiceVolumeAria') }}
            testId="mix-variant-preview-voice-volume"
            onChange={(volume) => variants.configure({ voiceVolume: volume })}
          />
        </section>
        <section>
          <h3>BGM</h3>
          <Fact label={t('variantPreview.bgmNameLabel')} testId="mix-variant-preview-bgm-name">
            {variant.bgmName || t(hasMusic ? 'variantPreview.bgmAdded' : 'variantPreview.bgmEmpty')}
          </Fact>
          <Level
            {...held}
            label={t('variantPreview.volumeLabel')}
            value={bgmVolume}
            range={{ 'aria-label': t('variantPreview.bgmVolumeAria'), disabled: !hasMusic }}
            testId="mix-variant-preview-bgm-volume"
            onChange={(volume) => variants.configure({ bgmVolume: volume })}
          />
        </section>
        <Button
          size="lg"
          className="w-full"
          busy={exporting}
          disabled={exporting}
          data-testid="mix-variant-preview-export"
          onClick={() => variants.export([variant.id])}
        >
          {!exporting && <Download className="i i-14" />}
          {t(exporting ? 'mixPreview.variant.exporting' : 'variantPreview.export')}
        </Button>
      </aside>
    </Modal>
  )
}

const Fact = ({ label, testId, children }: { label: string; testId?: string; children: ReactNode }) => (
  <p className="easy-mix-player__fact">
    {label}
    <b className="cut" title={typeof children === 'string' ? children : undefined} data-testid={testId}>
      {children}
    </b>
  </p>
)

interface LevelProps {
  label: string
  value: number
  format?: (value: number) => string
  range: Partial<RangeSliderProps>
  testId: string
  onChange: (value: number) => void
  onHold: () => void
  onRelease: (hasChanged: boolean) => void
}

function Level({ label, format = String, range, testId, ...rest }: LevelProps) {
  const { shown, slider } = useHeldSlider(rest)
  return (
    <>
      <Fact label={label}>{format(shown)}</Fact>
      <RangeSlider {...range} {...slider} data-testid={testId} />
    </>
  )
}
