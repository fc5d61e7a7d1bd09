import { useMemo, useState } from 'react'
import { useGuardedAction } from '../../../ui/kit/guarded-action'
import { useStore } from '../../../ui/store'
import { useToast } from '../../../ui/toast/toast'
import type { EasyMixBatchPreview } from '../mounts'
import { FilmBatch } from './film-batch'

/** The films of the last step: made, tried out and exported. */
export function useEasyMixBatchPreview(): EasyMixBatchPreview {
  const { toast } = useToast()
  const { runGuarded } = useGuardedAction()
  const [films] = useState(() => new FilmBatch(toast))
  const state = useStore(films, (now) => now)
  const actions = useMemo(
    () =>
      ({
        runPreview: (session) => runGuarded(() => films.preview(session)),
        handleExportSelectedClick: (ids, aspectPreset) => void runGuarded(() => films.export(ids, aspectPreset)),
        handleExportCancel: films.cancel,
        handleOpenExportFolder: () => void films.openFolder(),
        clearExportFolderPath: films.forgetFolder,
        setMixVoiceVolume: (mixVoiceVolume) => films.setLevels({ mixVoiceVolume }),
        setMixBgmVolume: (mixBgmVolume) => films.setLevels({ mixBgmVolume }),
        setMixVoiceSpeed: (mixVoiceSpeed) => films.setLevels({ mixVoiceSpeed }),
        markLeaving: films.leave,
      }) satisfies Partial<EasyMixBatchPreview>,
    [films, runGuarded],
  )
  return useMemo(() => ({ ...state, ...actions }), [state, actions])
}
