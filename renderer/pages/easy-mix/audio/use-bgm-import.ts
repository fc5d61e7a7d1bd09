import { useRef, useState } from 'react'
import type { PhaseProgress } from '../../../../common/records/core'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import type { EasyMixBgm } from '../document/records'
import { userTextOf } from '../saving/error-texts'

/** Music from a file of this machine; a video gives its sound. */
export function useBgmImport(onImported: (bgm: EasyMixBgm) => void) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [progress, setProgress] = useState<Pick<PhaseProgress, 'percent' | 'label'>>()
  const isRunning = useRef(false)

  async function importLocalBgm() {
    if (isRunning.current) return
    isRunning.current = true
    let stop: (() => void) | undefined
    try {
      const picked = await window.easyMix.pickAvFile({ title: t('easyMix.audio.pickBgmSource') })
      if (!picked.ok || !picked.file) return
      const { path, name } = picked.file
      setProgress({ percent: 0, label: t('easyMix.audio.preparing') })
      stop = window.easyMix.onAudioImportProgress(({ percent, label }) => setProgress({ percent, label }))
      const answer = await window.easyMix.importBgmFromLocal({ path, name })
      if (!answer.ok) throw new Error(answer.error || t('easyMix.toast.bgmImportFailed'))
      const bgm: EasyMixBgm = {
        id: answer.id,
        name: answer.name || name,
        url: answer.playUrl,
        durationSeconds: answer.durationSeconds,
        path: answer.path,
        source: 'local',
      }
      onImported(bgm)
      toast(t('easyMix.toast.bgmAdded', { name: bgm.name }))
    } catch (failure) {
      toast(userTextOf(failure), { tone: 'error' })
    } finally {
      stop?.()
      isRunning.current = false
      setProgress(undefined)
    }
  }
  return { progress, importLocalBgm }
}
