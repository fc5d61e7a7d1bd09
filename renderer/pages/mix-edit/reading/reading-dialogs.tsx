import { useStore } from '../../../ui/store'
import { ScriptImportModeDialog } from '../script/script-import-mode-dialog'
import type { Readings } from './readings'
import { TtsReadingModal } from './tts-reading-modal'

export function ReadingDialogs({ readings }: { readings: Readings }) {
  const { isReading, isBatchBusy, done, total, question } = useStore(readings, (state) => state)
  return (
    <>
      <ScriptImportModeDialog
        open={question !== undefined && !isReading}
        busy={isBatchBusy}
        onClose={readings.dropQuestion}
        onConfirm={(mode) => void readings.readScript(mode)}
      />
      <TtsReadingModal open={isReading} done={done} total={total} onCancel={readings.cancel} />
    </>
  )
}
