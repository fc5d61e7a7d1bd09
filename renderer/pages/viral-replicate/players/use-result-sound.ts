import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import type { ClonePlayback, CloneTask } from '../../../../common/records/clone'
import type { AudioTrack } from '../../../playback/in-step/film-sounds'
import { useStore } from '../../../ui/store'
import type { ReplicateForm } from '../document/replicate-form'
import { buildResultTracks } from './result-tracks'

const SAVE_AFTER_MS = 800
const NO_TRACKS: readonly AudioTrack[] = []

export interface ResultSound {
  playback: ClonePlayback
  /** What is heard under the film. */
  tracks: readonly AudioTrack[]
  /** Length of the music; 0 until it is known. */
  bgmDuration: number
  change: (change: Partial<ClonePlayback>) => void
  /** Other values than the user's: those of a task that was opened. */
  reset: (playback: ClonePlayback) => void
  /** Stores the values with the task. */
  save: () => Promise<unknown>
}

/** How loud voice and music of the shown film are, and where its music begins. Kept with the task. */
export function useResultSound(
  form: ReplicateForm,
  task: CloneTask | undefined,
  resultSeconds: number,
  /** The list gets the new values before the server has them, so that they are found again at once. */
  onSave: (taskId: number, playbackJson: string) => void,
): ResultSound {
  const voiceVolume = useStore(form.store, (state) => state.voiceVolume)
  const bgmVolume = useStore(form.store, (state) => state.bgmVolume)
  const [wantedStart, setWantedStart] = useState(0)
  const bgmDuration = useSoundLength(task?.bgmFile?.url)
  const areLengthsKnown = bgmDuration > 0 && resultSeconds > 0
  const bgmStart = areLengthsKnown ? Math.min(wantedStart, Math.max(0, bgmDuration - resultSeconds)) : wantedStart
  const playback = useMemo(() => ({ voiceVolume, bgmVolume, bgmStart }), [voiceVolume, bgmVolume, bgmStart])

  const unsaved = useRef<{ taskId: number; playback: ClonePlayback } | undefined>(undefined)
  const timer = useRef(0)
  const store = useCallback(
    async (taskId: number, values: ClonePlayback) => {
      clearTimeout(timer.current)
      unsaved.current = undefined
      onSave(taskId, JSON.stringify(values))
      await window.clone.savePlayback(taskId, values)
    },
    [onSave],
  )
  // The download says so when it fails; until then the values stand on the page.
  const storeUnsaved = useCallback(() => {
    const { taskId, playback: values } = unsaved.current ?? {}
    if (taskId && values) store(taskId, values).catch(() => {})
  }, [store])
  // biome-ignore lint/correctness/useExhaustiveDependencies: another task, or none, ends the work on this one
  useEffect(() => storeUnsaved, [storeUnsaved, task?.id])

  const reset = useCallback(
    (next: ClonePlayback) => {
      form.set({ voiceVolume: next.voiceVolume, bgmVolume: next.bgmVolume })
      setWantedStart(next.bgmStart)
    },
    [form],
  )
  const change = (changes: Partial<ClonePlayback>) => {
    const next = { ...playback, ...changes }
    reset(next)
    if (!task) return
    unsaved.current = { taskId: task.id, playback: next }
    clearTimeout(timer.current)
    timer.current = window.setTimeout(storeUnsaved, SAVE_AFTER_MS)
  }
  const tracks = useMemo(
    () => (task?.taskStatus === 2 ? buildResultTracks(task, playback) : NO_TRACKS),
    [task, playback],
  )
  const save = async () => task && store(task.id, playback)
  return { playback, tracks, bgmDuration, change, reset, save }
}

/** Seconds; 0 until the file has told them. */
function useSoundLength(url: string | undefined): number {
  const [length, setLength] = useState(0)
  useEffect(() => {
    setLength(0)
    if (!url) return
    const sound = new Audio()
    sound.preload = 'metadata'
    sound.onloadedmetadata = () => setLength(Number.isFinite(sound.duration) ? sound.duration : 0)
    sound.src = url
    return () => {
      sound.onloadedmetadata = null
      sound.removeAttribute('src')
      sound.load()
    }
  }, [url])
  return length
}
