import { memo, useEffect, useMemo, useState } from 'react'
import type { TtsVoiceCatalog } from '../../../../common/records/voice'
import { useI18n } from '../../../i18n/locale'
import { ConfirmDialog } from '../../../library/dialogs/confirm-dialog'
import { PageOverlayPortal } from '../../../ui/kit/page-overlay'
import { AiLoadingOverlay } from '../../../ui/progress/ai-loading-overlay'
import type { EasyMixSelection } from '../document/records'
import type { OpenTask } from '../saving/open-task'
import './audio-step.css'
import type { AudioStepState, Removal } from './audio-step-state'
import { BgmSection } from './bgm-section'
import { useAudioChoices } from './use-audio-choices'
import type { AuditionPlayer } from './use-audition-player'
import { useBgmImport } from './use-bgm-import'
import { VoiceSection } from './voice-section'

interface AudioStepProps {
  task: OpenTask | undefined
  choices: EasyMixSelection
  catalogue: TtsVoiceCatalog
  player: AuditionPlayer
  /** Of music, from 0 to 1. */
  bgmVolume: number
}

/** The voices that read the script, and the music behind them. */
export const AudioStep = memo(function AudioStep({ task, choices, catalogue, player, bgmVolume }: AudioStepProps) {
  const { t } = useI18n()
  const [clicked, setHighlight] = useState<AudioStepState['highlight']>()
  const [removal, setRemoval] = useState<Removal>()
  const changes = useAudioChoices(task)
  const { progress, importLocalBgm } = useBgmImport((bgm) => {
    changes.addBgm(bgm)
    setHighlight({ kind: 'bgm', id: bgm.id })
  })
  const isQuiet = player.currentKey === undefined
  useEffect(() => {
    // A sample that was heard to its end leaves no mark.
    if (isQuiet) setHighlight(undefined)
  }, [isQuiet])
  const state = useMemo<AudioStepState>(
    () => ({
      player,
      highlight: clicked,
      setHighlight,
      changes,
      importing: progress !== undefined,
      askRemove: setRemoval,
    }),
    [player, clicked, changes, progress],
  )
  return (
    <div className="easy-mix-audio-step">
      <VoiceSection {...state} {...{ catalogue, choices }} />
      <BgmSection {...state} choices={choices} volume={bgmVolume} onImport={importLocalBgm} />
      {removal && (
        <ConfirmDialog
          width="420px"
          title={t(removal.kind === 'bgm' ? 'easyMix.dialog.removeAudio.bgm' : 'easyMix.dialog.removeAudio.voice')}
          confirmLabel={t('easyMix.dialog.removeAudio.confirm')}
          onClose={() => setRemoval(undefined)}
          onConfirm={() => {
            removal.remove()
            setRemoval(undefined)
          }}
        >
          {t(removal.kind === 'bgm' ? 'easyMix.dialog.removeAudio.bgmBody' : 'easyMix.dialog.removeAudio.voiceBody', {
            name: removal.name,
          })}
        </ConfirmDialog>
      )}
      <PageOverlayPortal>
        <AiLoadingOverlay
          open={progress !== undefined}
          label={progress?.label || t('easyMix.audio.processing')}
          uniform={false}
          progress={progress?.percent ?? 0}
          testId="easy-mix-audio-import-overlay"
        />
      </PageOverlayPortal>
    </div>
  )
})
