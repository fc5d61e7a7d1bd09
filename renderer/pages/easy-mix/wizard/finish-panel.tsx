import { ArrowUpFromLine } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { ToggleSwitch } from '../../../ui/kit/choices'
import { classNames } from '../../../ui/kit/class-names'
import { SelectMenu } from '../../../ui/kit/select-menu'
import { useStore } from '../../../ui/store'
import { EASY_MIX_ASPECT_OPTIONS } from '../document/export-config'
import { EasyMixPreviewPane } from '../variants/preview-pane'
import type { TaskVariants } from '../variants/task-variants'
import { ExportCountStepper } from './export-count-stepper'
import './finish-panel.css'
import { VolumeSliderRow } from './volume-slider-row'

const ASPECTS = EASY_MIX_ASPECT_OPTIONS.map(({ id, label }) => ({ value: id, label }))

interface EasyMixFinishPanelProps {
  pageKey: string
  variants: TaskVariants
  previewDisabled: boolean
  /** What the variants still lack. */
  missing: string
  onPreview: () => void
}

export function EasyMixFinishPanel({ pageKey, ...form }: EasyMixFinishPanelProps) {
  const { variants } = form
  const isPreviewing = useStore(variants, (made) => made.previewLoading || made.previewItems.length > 0)
  return (
    <div
      className={classNames('easy-mix-finish', isPreviewing ? 'is-previewing' : 'is-setup')}
      data-testid="easy-mix-step-finish"
    >
      <FinishForm {...form} />
      {isPreviewing && <EasyMixPreviewPane pageKey={pageKey} variants={variants} />}
    </div>
  )
}

type FinishFormProps = Omit<EasyMixFinishPanelProps, 'pageKey'>

function FinishForm({ variants, previewDisabled, missing, onPreview }: FinishFormProps) {
  const { t } = useI18n()
  const { exportConfig, previewLoading, previewItems } = useStore(variants, (made) => made)
  const readyLabel = previewItems.length ? 'easyMix.finish.continue' : 'easyMix.finish.batch'
  const label = t(previewLoading ? 'easyMix.finish.preparing' : readyLabel)
  return (
    <section className="card easy-mix-finish__form" data-testid="easy-mix-finish-form">
      <h2>{t('easyMix.finish.title')}</h2>
      <div data-testid="easy-mix-export-modal">
        <div className="easy-mix-finish__row">
          <span>{t('easyMix.exportCount.label')}</span>
          <ExportCountStepper
            value={exportConfig.exportCount}
            onChange={(exportCount) => variants.configure({ exportCount })}
          />
        </div>
        <div className="easy-mix-finish__row">
          <span>{t('easyMix.aspect.label')}</span>
          <SelectMenu
            className="easy-mix-finish__aspect"
            aria-label={t('easyMix.aspect.label')}
            options={ASPECTS}
            value={exportConfig.aspectPreset}
            onChange={(aspectPreset) => variants.configure({ aspectPreset })}
          />
        </div>
        <div className="easy-mix-finish__row">
          <span>{t('easyMix.subtitles.label')}</span>
          <ToggleSwitch
            label={t('easyMix.subtitles.label')}
            checked={exportConfig.showSubtitles}
            onChange={(showSubtitles) => variants.configure({ showSubtitles })}
          />
        </div>
        <VolumeSliderRow
          label={t('easyMix.volume.voice')}
          value={exportConfig.voiceVolume}
          onChange={(voiceVolume) => variants.configure({ voiceVolume })}
          data-testid="easy-mix-voice-volume"
        />
        <VolumeSliderRow
          label={t('easyMix.volume.bgm')}
          value={exportConfig.bgmVolume}
          onChange={(bgmVolume) => variants.configure({ bgmVolume })}
          data-testid="easy-mix-bgm-volume"
        />
      </div>
      <p className="easy-mix-finish__note">{t('easyMix.volume.syncHint')}</p>
      <Button
        size="lg"
        className="w-full"
        busy={previewLoading}
        disabled={previewDisabled || previewLoading}
        title={previewDisabled ? t('easyMix.finish.blockedHint') : label}
        data-testid="easy-mix-page-export"
        onClick={onPreview}
      >
        {!previewLoading && <ArrowUpFromLine className="i i-14" />}
        {label}
      </Button>
      <p className="easy-mix-finish__note" role="status">
        {missing}
      </p>
    </section>
  )
}
