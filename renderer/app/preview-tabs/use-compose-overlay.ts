/*
 * Holds which preview is being composed and decides when its cover ends. Composing starts with
 * begin, and the page's reports then change the state as long as they name the same tab. Without a
 * voice-over a timer closes the cover, after the minimum time once variants are ready or the
 * safety time if they are not. With one, the finished report closes it, or a stall does. Both
 * timers run only while the tab is on screen.
 */
import { useCallback, useEffect, useRef, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import type { VoiceDubbingProgress } from '../../shell/preview-tab'
import { PLAYBACK_OVERLAY_EXIT_MS } from '../../ui/progress/playback-loading-overlay'
import { useToast } from '../../ui/toast/toast'

export const COMPOSE_OVERLAY_TARGET_MS = 2000
/**
 * The exit counts towards the target: an exit of 400 would leave 1600 before closing starts. The
 * floor of 200 holds if the exit takes up nearly all of it.
 */
export const COMPOSE_OVERLAY_MIN_MS = Math.max(200, COMPOSE_OVERLAY_TARGET_MS - PLAYBACK_OVERLAY_EXIT_MS)
/** For variants that never report. */
export const COMPOSE_OVERLAY_SAFETY_MS = 10000
/** Longest wait for the next report of a voice-over. */
export const DUBBING_STALL_MS = 180000

/** The preview that is being composed, or was last. */
export interface Composing {
  tabKey: string
  open: boolean
  variantsReady: boolean
  dubbing?: VoiceDubbingProgress
}

export interface ComposeActions {
  /** `speaks`: a voice-over is made as well. */
  begin: (tabKey: string, speaks: boolean) => void
  variantsReady: (tabKey: string) => void
  dubbingProgress: (tabKey: string, progress: VoiceDubbingProgress) => void
  tabClosed: (tabKey: string) => void
}

/**
 * Counts as ready and closed, so the effects have nothing to wait for.
 */
const NOTHING: Composing = { tabKey: '', open: false, variantsReady: true }
const NO_DUBBING_YET: VoiceDubbingProgress = { done: 0, total: 0, finished: false }

/** Covers a preview tab until its variants are made and spoken. Elsewhere in the window nobody waits. */
export function useComposeOverlay(currentKey: string) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [composing, setComposing] = useState(NOTHING)
  const { tabKey, open, variantsReady, dubbing } = composing
  const covering = open && tabKey === currentKey
  const coveredSince = useRef(0)

  const close = useCallback(() => setComposing((last) => (last.open ? { ...last, open: false } : last)), [])
  useEffect(() => {
    // Must stand before the effect that reads it: effects run in the order they are declared, and
    // the other would otherwise measure from an earlier cover.
    if (covering) coveredSince.current = performance.now()
  }, [covering])

  const spoken = !dubbing
  useEffect(() => {
    if (!spoken) return
    // Out of sight there is no minimum to keep, so ready variants close at once. Otherwise no
    // timer runs, and a return starts the safety time afresh.
    if (!covering) return variantsReady ? close() : undefined
    const shownFor = performance.now() - coveredSince.current
    // Measured from the start of the cover, not from the report: variants ready after 300 wait for
    // the minimum less 300. If the minimum has already passed, the timer gets 0.
    const wait = (variantsReady ? COMPOSE_OVERLAY_MIN_MS : COMPOSE_OVERLAY_SAFETY_MS) - shownFor
    const timer = window.setTimeout(close, Math.max(0, wait))
    return () => window.clearTimeout(timer)
  }, [covering, spoken, variantsReady, close])

  useEffect(() => {
    if (!covering || !dubbing) return
    // Each report brings a new dubbing object, which clears this timer and starts another.
    const timer = window.setTimeout(() => {
      close()
      toast(t('app.dubbingStalled'))
    }, DUBBING_STALL_MS)
    return () => window.clearTimeout(timer)
  }, [covering, dubbing, close, toast, t])

  // Made once and kept, so the actions have the same identity on every draw. They work through
  // state updaters and need no current values.
  const [actions] = useState<ComposeActions>(() => {
    const report = (from: string, change: (last: Composing) => Composing) =>
      setComposing((last) => (last.open && last.tabKey === from ? change(last) : last))
    return {
      // Replaces whatever was being composed before. A voice-over is marked as pending from the
      // start, or the cover could close on ready variants before its first report.
      begin: (key, speaks) =>
        setComposing({ tabKey: key, open: true, variantsReady: false, dubbing: speaks ? NO_DUBBING_YET : undefined }),
      variantsReady: (from) => report(from, (last) => ({ ...last, variantsReady: true })),
      // Finishing keeps the last progress, so the message does not change while the overlay
      // leaves.
      dubbingProgress: (from, progress) =>
        report(from, (last) => (progress.finished ? { ...last, open: false } : { ...last, dubbing: progress })),
      tabClosed: (key) => report(key, () => NOTHING),
    }
  })
  return { composing, covering, actions }
}
