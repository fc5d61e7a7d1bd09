import { useEffect, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useStore } from '../../../ui/store'
import { useToast } from '../../../ui/toast/toast'
import { UserVoicePickerDialog } from '../../../voice/picker-dialog'
import { getFollowTextUpdate, setFollowTextUpdate } from '../reading/follow-text'
import { ReadAloudFooter } from '../reading/read-aloud-footer'
import { ReadAloudPanel } from '../reading/read-aloud-panel'
import type { ReadingDesk } from '../reading/reading-desk'
import { hasScriptText, type ScriptRow } from '../script/script-rows'
import type { ReadMode } from '../session/selection'

/** A text that was read here comes back with the voice that read it. */
export function ReadTab({ desk, clipId }: { desk: ReadingDesk; clipId?: string }) {
  const { voices, readings } = desk
  const { clones, voiceId, cloneId } = useStore(voices, (state) => state)
  useEffect(() => {
    const voice = clipId ? readings.voiceOf(clipId) : undefined
    if (voice?.voiceId) voices.selectVoice(voice.voiceId)
  }, [voices, readings, clipId])
  return (
    <ReadAloudPanel
      voiceId={voiceId}
      onVoiceIdChange={voices.selectVoice}
      clonedVoices={clones}
      selectedCloneId={cloneId}
      onSelectClone={voices.selectClone}
    />
  )
}

interface ReadFooterProps {
  desk: ReadingDesk
  mode: ReadMode
  text: string
  rows: readonly ScriptRow[]
}

export function ReadFooter({ desk, mode, text, rows }: ReadFooterProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const { voiceId, cloneId } = useStore(desk.voices, (state) => state)
  const isReading = useStore(desk.readings, (state) => state.isReading)
  const [follows, setFollows] = useState(getFollowTextUpdate)
  const [isPicking, setPicking] = useState(false)
  return (
    <>
      <ReadAloudFooter
        mode={mode}
        sourceText={text}
        batchLineCount={rows.filter(hasScriptText).length}
        voiceId={voiceId}
        selectedCloneId={cloneId}
        followTextUpdate={follows}
        onFollowTextUpdateChange={(next) => {
          setFollowTextUpdate(next)
          setFollows(next)
        }}
        onStartRead={desk.readings.start}
        reading={isReading}
        showClone
        onCloneVoice={() => setPicking(true)}
      />
      <UserVoicePickerDialog
        open={isPicking}
        appearance="dark"
        onClose={() => setPicking(false)}
        onPick={(voice) => {
          setPicking(false)
          const { name } = desk.voices.addClone(voice)
          toast(t('mixEdit.toast.readingWithClone', { name }))
        }}
      />
    </>
  )
}
