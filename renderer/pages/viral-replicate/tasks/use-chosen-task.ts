import { useRef, useState } from 'react'
import type { CloneTask } from '../../../../common/records/clone'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import type { SourceDraft } from '../document/form-draft'
import type { ReplicateForm } from '../document/replicate-form'
import type { FilmMeta } from '../players/ai-film-player'
import { DEFAULT_PLAYBACK, parsePlaybackSettings } from '../players/result-tracks'
import type { PagePlayers } from '../players/use-page-players'
import { useResultSound } from '../players/use-result-sound'
import { taskForm } from './task-form'
import { useCloneQueue } from './use-clone-queue'

/** The task on screen, out of the user's latest ones. */
export function useChosenTask(form: ReplicateForm, players: PagePlayers) {
  const { t } = useI18n()
  const { toast } = useToast()
  const queue = useCloneQueue()
  const [chosenId, setChosenId] = useState(0)
  const [meta, setMeta] = useState<FilmMeta>()
  /** With what this page made its tasks: the backend may list them without their source. */
  const sources = useRef(new Map<number, SourceDraft>())
  const task = queue.tasks?.find(({ id }) => id === chosenId)
  const sound = useResultSound(form, task, meta?.duration ?? 0, queue.keepPlayback)

  const show = (id: number) => {
    setChosenId(id)
    // The film that is on screen already does not tell them a second time.
    if (id !== chosenId) setMeta(undefined)
    players.stop()
  }
  const open = (chosen: CloneTask) => {
    show(chosen.id)
    form.open(taskForm(chosen, form.state, sources.current.get(chosen.id)))
    sound.reset(parsePlaybackSettings(chosen))
  }
  const take = (made: CloneTask, source: SourceDraft) => {
    sources.current.set(made.id, source)
    form.noteSent()
    queue.add(made)
    show(made.id)
    sound.reset(DEFAULT_PLAYBACK)
    toast(t('aiFilm.toast.queued'))
    void queue.load()
  }
  return { queue, task, meta, setMeta, sound, open, take, close: () => show(0) }
}
