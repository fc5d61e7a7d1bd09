import { type DragEvent, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useOverlayContainer } from '../../../ui/kit/page-overlay'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import {
  dataTransferHasEasyMixMaterials,
  readEasyMixMaterialDropPayloads,
  resolveEasyMixMaterialDropVideos,
} from '../document/material-payloads'
import type { EasyMixLocalVideo, EasyMixSelection } from '../document/records'
import { userTextOf } from '../saving/error-texts'
import { startDropFlight } from './drop-flight'

export interface MaterialDropOptions {
  localByShot: EasyMixSelection['localByShot']
  /** A split is being saved, or an import runs. */
  disabled: boolean
  thumb: { width: number; height: number }
  onAdd: (shotId: string, videos: readonly EasyMixLocalVideo[]) => void
}

const twoFrames = () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))

/** Materials dragged from the drive onto a shot, in the table and in the compare panel. */
export function useMaterialDrops(options: MaterialDropOptions) {
  const { t } = useI18n()
  const { toast } = useToast()
  const container = useOverlayContainer()
  const latest = useLatest({ ...options, t, toast, container })
  const [hoverShotId, setHoverShotId] = useState<string>()
  const [resolving, setResolving] = useState(false)
  /** Its compare panel has no rail yet, and shows one for what flies there. */
  const [railShotId, setRailShotId] = useState<string>()
  const isResolving = useRef(false)
  const land = useRef<() => void>(undefined)

  useEffect(() => {
    const clear = () => setHoverShotId(undefined)
    window.addEventListener('dragend', clear)
    window.addEventListener('drop', clear)
    return () => {
      window.removeEventListener('dragend', clear)
      window.removeEventListener('drop', clear)
    }
  }, [])
  // Before the task is closed, or what still flies would be lost.
  useLayoutEffect(() => () => land.current?.(), [])

  const markShotDropTarget = useCallback(
    (shotId: string, event: DragEvent<HTMLElement>) => {
      const { disabled } = latest.current
      if (disabled || isResolving.current || !dataTransferHasEasyMixMaterials(event.dataTransfer)) return
      event.preventDefault()
      event.dataTransfer.dropEffect = 'copy'
      setHoverShotId(shotId)
    },
    [latest],
  )
  const leaveShotDropTarget = useCallback((event: DragEvent<HTMLElement>) => {
    if (event.relatedTarget instanceof Node && event.currentTarget.contains(event.relatedTarget)) return
    setHoverShotId(undefined)
  }, [])

  const dropMaterialsOnShot = useCallback(
    async (shotId: string, event: DragEvent<HTMLElement>) => {
      event.preventDefault()
      setHoverShotId(undefined)
      const { disabled, toast, t } = latest.current
      const payloads = readEasyMixMaterialDropPayloads(event.dataTransfer)
      if (disabled || isResolving.current || !payloads.length) return
      const cell = event.currentTarget
      const point = { x: event.clientX, y: event.clientY }
      // Those of an earlier drop may still be in the air.
      land.current?.()
      isResolving.current = true
      if (payloads.some(({ folderId }) => folderId !== undefined)) setResolving(true)
      try {
        const { videos, failed } = await resolveEasyMixMaterialDropVideos(payloads)
        if (!videos.length) return toast(t(failed ? 'easyMix.toast.parseFailed' : 'easyMix.toast.noVideoToAdd'))
        const held = latest.current.localByShot[shotId] ?? []
        const added = videos.filter(({ id }) => !held.some((video) => video.id === id))
        if (!added.length) return toast(t('easyMix.toast.alreadyInShot'))
        if (failed) toast(t('easyMix.toast.addPartial', { added: added.length, failed }))
        if (cell.classList.contains('easy-mix-compare__mix-block') && !held.length) {
          setRailShotId(shotId)
          await twoFrames()
        }
        land.current = startDropFlight({
          cell,
          point,
          videos: added,
          held: held.length,
          thumb: latest.current.thumb,
          container: latest.current.container,
          onLanded: () => {
            latest.current.onAdd(shotId, added)
            setRailShotId(undefined)
          },
        })
      } catch (failure) {
        setRailShotId(undefined)
        toast(t('easyMix.toast.addFailed', { message: userTextOf(failure) }), { tone: 'error' })
      } finally {
        isResolving.current = false
        setResolving(false)
      }
    },
    [latest],
  )
  return { hoverShotId, railShotId, resolving, markShotDropTarget, leaveShotDropTarget, dropMaterialsOnShot }
}

export type MaterialDrops = ReturnType<typeof useMaterialDrops>
