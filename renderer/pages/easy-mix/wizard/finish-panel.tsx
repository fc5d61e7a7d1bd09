import { ArrowUpFromLine } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { ToggleSwitch } from '../../../ui/kit/choices'
import { classNames } from '../../../ui/kit/class-names'
import { SelectMenu } from '../../../ui/kit/select-menu'
import {
  clampBgmVolume,
  clampExportCount,
  clampVoiceVolume,
  EASY_MIX_ASPECT_OPTIONS,
  type EasyMixExportConfig,
} from '../document/export-config'
import type { EasyMixBatchPreview } from '../mounts'
import { EasyMixPreviewPane } from '../variants/preview-pane'
import { ExportCountStepper } from './export-count-stepper'
import './finish-panel.css'
import { VolumeSliderRow } from './volume-slider-row'

const ASPECTS = EASY_MIX_ASPECT_OPTIONS.map(({ id, label }) => ({ value: id, label }))

interface EasyMixFinishPanelProps {
  pageKey: string
  config: EasyMixExportConfig
  onConfigChange: (config: EasyMixExportConfig) => void
  preview: EasyMixBatchPreview
  previewDisabled: boolean
  /** What the films still lack. */
  missing: string
  onPreview: () => void
}

export function EasyMixFinishPanel({ pageKey, config, preview, ...props }: EasyMixFinishPanelProps) {
  const { previewLoading, previewItems } = preview
  const isPreviewing = previewLoading || previewItems.length > 0
  return (
    <div
      className={classNames('easy-mix-finish', isPreviewing ? 'is-previewing' : 'is-setup')}
      data-testid="easy-mix-step-finish"
    >
      <FinishForm config={config} preview={preview} {...props} />
      {isPreviewing && (
        <EasyMixPreviewPane
          pageKey={pageKey}
          items={previewLoading ? [] : previewItems}
          warnings={preview.previewWarnings}
          aspectPreset={config.aspectPreset}
          loading={previewLoading}
          skeletonCount={Math.max(1, config.exportCount)}
          exporting={preview.exporting}
          onExportSelected={(ids) => preview.handleExportSelectedClick(ids, config.aspectPreset)}
          voiceVolume={preview.mixVoiceVolume}
          bgmVolume={preview.mixBgmVolume}
          voiceSpeed={preview.mixVoiceSpeed}
          onVoiceVolumeChange={preview.setMixVoiceVolume}
          onBgmVolumeChange={preview.setMixBgmVolume}
          onVoiceSpeedChange={preview.setMixVoiceSpeed}
        />
      )}
    </div>
  )
}

type FinishFormProps = Omit<EasyMixFinishPanelProps, 'pageKey'>

function FinishForm({ config, onConfigChange, preview, previewDisabled, missing, onPreview }: FinishFormProps) {
  const { t } = useI18n()
  const change = (changes: Partial<EasyMixExportConfig>) => onConfigChange({ ...config, ...changes })
  const { previewLoading, previewItems } = preview
  const readyLabel = previewItems.length ? 'easyMix.finish.continue' : 'easyMix.finish.batch'
  const label = t(previewLoading ? 'easyMix.finish.preparing' : readyLabel)
  return (
    <section className="card easy-mix-finish__form" data-testid="easy-mix-finish-form">
      <h2>{t('easyMix.finish.title')}</h2>
      <div data-testid="easy-mix-export-modal">
        <div className="easy-mix-finish__row">
          <span>{t('easyMix.exportCount.label')}</span>
          <ExportCountStepper
            value={config.exportCount}
            onChange={(count) => change({ exportCount: clampExportCount(count) })}
          />
        </div>
        <div className="easy-mix-finish__row">
          <span>{t('easyMix.aspect.label')}</span>
          <SelectMenu
            className="easy-mix-finish__aspect"
            aria-label={t('easyMix.aspect.label')}
            options={ASPECTS}
            value={config.aspectPreset}
            onChange={(aspectPreset) => change({ aspectPreset })}
          />
        </div>
        <div className="easy-mix-finish__row">
          <span>{t('easyMix.subtitles.label')}</span>
          <ToggleSwitch
            label={t('easyMix.subtitles.label')}
            checked={config.showSubtitles}
            onChange={(showSubtitles) => change({ showSubtitles })}
          />
        </div>
        <VolumeSliderRow
          label={t('easyMix.volume.voice')}
          value={clampVoiceVolume(preview.mixVoiceVolume)}
          onChange={(volume) => {
            change({ voiceVolume: clampVoiceVolume(volume) })
            preview.setMixVoiceVolume(clampVoiceVolume(volume))
          }}
          data-testid="easy-mix-voice-volume"
        />
        <VolumeSliderRow
          label={t('easyMix.volume.bgm')}
          value={clampBgmVolume(preview.mixBgmVolume)}
          onChange={(volume) => {
            change({ bgmVolume: clampBgmVolume(volume) })
            preview.setMixBgmVolume(clampBgmVolume(volume))
          }}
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
      {missing && <p className="easy-mix-finish__note">{missing}</p>}
    </section>
  )
}
