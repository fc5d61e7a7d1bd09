import { useCallback, useMemo, useState } from 'react'
import type { TaskShot } from '../../../../common/records/remix'
import type { OriginalClip } from '../assets/clip-save-queue'

const clipOf = ({ shotId, sort, startMs, endMs }: TaskShot): OriginalClip => ({ shotId, sort, startMs, endMs })

/** Stretches of the source video on their way into the drive: chosen in the table, or one shot's alone. */
export function useClipSaving() {
  const [choosing, setChoosing] = useState(false)
  /** In the order of choice. */
  const [chosenIds, setChosenIds] = useState<readonly string[]>([])
  const [clips, setClips] = useState<readonly OriginalClip[] | null>(null)

  const start = useCallback(() => {
    setChosenIds([])
    setChoosing(true)
  }, [])
  const stop = useCallback(() => {
    setChosenIds([])
    setChoosing(false)
  }, [])
  const toggle = useCallback(
    (shotId: string) =>
      setChosenIds((ids) => (ids.includes(shotId) ? ids.filter((id) => id !== shotId) : [...ids, shotId])),
    [],
  )
  /** False when none of the shots has source video. */
  const save = useCallback((shots: readonly TaskShot[]) => {
    const withSource = shots.filter((shot) => !shot.noSourceVideo)
    if (withSource.length) setClips(withSource.map(clipOf))
    return withSource.length > 0
  }, [])
  const close = useCallback(() => setClips(null), [])
  const queued = useCallback(() => {
    setClips(null)
    stop()
  }, [stop])
  return useMemo(
    () => ({ choosing, chosenIds, clips, start, stop, toggle, choose: setChosenIds, save, close, queued }),
    [choosing, chosenIds, clips, start, stop, toggle, save, close, queued],
  )
}

export type ClipSaving = ReturnType<typeof useClipSaving>
