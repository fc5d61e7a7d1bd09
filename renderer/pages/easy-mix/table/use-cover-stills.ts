/*
 * Requests pictures of the source video at the start of each shot and collects them in a map as
 * the batches come in. The effect asks only for starts not yet asked for in this task, one batch
 * after the other. The object in `requests` stands for the current task: a new task replaces it,
 * and answers that belong to the old one are dropped.
 */
import { useEffect, useMemo, useRef, useState } from 'react'
import type { TaskShot } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'

export const COVER_STILL_BATCH = 8

/**
 * The query is cut off, so the same video under a new query finds its picture again: `v.mp4?a=1`
 * at 1200.4 gives `v.mp4|1200`.
 */
export const coverStillKey = (videoUrl: string, startMs: number): string =>
  `${videoUrl.split('?')[0]}|${Math.round(startMs)}`

type StillShot = Pick<TaskShot, 'startMs' | 'noSourceVideo'>

export interface CoverStills {
  /** Pictures of the source video at the start of each shot, by `coverStillKey`. */
  pictures: ReadonlyMap<string, string>
  /** No more will come: shots without a picture show the video itself. */
  isComplete: boolean
}

const NO_STILLS: CoverStills = { pictures: new Map(), isComplete: false }

/** They come in batches. */
export function useCoverStills(taskId: number, videoUrl: string, shots: readonly StillShot[]): CoverStills {
  const { t } = useI18n()
  const { toast } = useToast()
  const warn = useLatest(() => toast(t('easyMix.toast.coverLoadFailed')))
  const [stills, setStills] = useState(NO_STILLS)
  const requests = useRef({ taskId: 0, asked: new Set<string>(), hasWarned: false })

  // Typing changes the shots as well, but no start.
  const starts = shots.flatMap(({ startMs, noSourceVideo }) => (noSourceVideo ? [] : [startMs])).join()
  // Splitting an empty string gives one empty entry, which the filter removes. A start of 0 stays,
  // as it is still the string '0' there.
  const wanted = useMemo(() => starts.split(',').filter(Boolean).map(Number), [starts])

  useEffect(() => {
    if (requests.current.taskId !== taskId) {
      requests.current = { taskId, asked: new Set(), hasWarned: false }
      setStills(NO_STILLS)
    }
    const own = requests.current
    if (!videoUrl) return
    const items = wanted.flatMap((startMs) => {
      const key = coverStillKey(videoUrl, startMs)
      if (own.asked.has(key)) return []
      // Marked before the answer, so equal starts are requested once, and failed ones are not
      // tried again in this task.
      own.asked.add(key)
      const materialId = `script-original-${taskId || 'unknown'}`
      return [{ key, url: videoUrl, atSeconds: Math.max(0, startMs / 1000), materialId }]
    })
    const request = async () => {
      let failures = 0
      for (let first = 0; first < items.length; first += COVER_STILL_BATCH) {
        const batch = items.slice(first, first + COVER_STILL_BATCH)
        try {
          const answer = await window.timeline.requestMaterialCovers({ items: batch })
          // The task has changed during the wait; the remaining batches are given up too.
          if (requests.current !== own) return
          failures += answer.ok ? answer.failures.length : batch.length
          const frames = answer.ok ? answer.frames.filter(({ coverUrl }) => coverUrl) : []
          const found = frames.map(({ key, coverUrl }) => [key, coverUrl] as const)
          if (found.length) setStills((known) => ({ ...known, pictures: new Map([...known.pictures, ...found]) }))
        } catch {
          failures += batch.length
        }
      }
      if (!items.length || requests.current !== own) return
      setStills((known) => ({ ...known, isComplete: true }))
      // Warns only if every picture of this run failed, and at most once for a task.
      if (failures < items.length || own.hasWarned) return
      own.hasWarned = true
      warn.current()
    }
    void request()
  }, [taskId, videoUrl, wanted, warn])
  return stills
}
