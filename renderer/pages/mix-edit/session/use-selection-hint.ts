import { useEffect } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useStore } from '../../../ui/store'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import type { EditorSession } from './editor-session'

/** Tells what can be done with several clips, each time that their number is another one. */
export function useSelectionHint({ shown, selection }: EditorSession): void {
  const { t } = useI18n()
  const { toast } = useToast()
  const count = useStore(shown, ({ snapshot }) => snapshot?.selectedClipCount ?? 0)
  const tell = useLatest(() => {
    const { inspector, clips } = selection.state
    const areVideos = inspector === 'video' && clips.length > 0
    toast(t(areVideos ? 'mixEdit.selectionHint.video' : 'mixEdit.selectionHint.clips', { count }))
  })
  useEffect(() => {
    if (count > 1) tell.current()
  }, [count, tell])
}
