import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { shotSplitText } from '../split/script-text'
import { buildScriptCharTimes, hasSplitAsrWords } from '../split/script-times'
import { planShotSplit } from '../split/split-shot'
import { railText } from './rail-text'

const TRANSITION_MS = 320

interface SplitShot {
  scriptText: string
  rewriteTexts: readonly string[]
  asrJson: unknown
  startMs: number
  endMs: number
}

export interface SplitModeOptions {
  shot: SplitShot
  confirming: boolean
  /** The playhead goes to the cut. */
  onCut: (timeMs: number) => void
}

/** The cut that the user chooses on the script. */
export function useSplitMode({ shot, confirming, onCut }: SplitModeOptions) {
  const { scriptText, rewriteTexts, asrJson, startMs, endMs } = shot
  const { t } = useI18n()
  const { toast } = useToast()
  /** In UTF-16 units; 0 while none is chosen. */
  const [cut, setCut] = useState(0)
  const [changing, setChanging] = useState(false)
  const timer = useRef(0)
  useEffect(() => () => clearTimeout(timer.current), [])

  const text = shotSplitText({ scriptText, rewriteTexts: [...rewriteTexts] })
  const rail = useMemo(
    () => railText(text, buildScriptCharTimes(text, asrJson, startMs, endMs)),
    [text, asrJson, startMs, endMs],
  )
  const canCut = hasSplitAsrWords({ scriptText, rewriteTexts: [...rewriteTexts] }, asrJson, startMs, endMs)
  const planAt = useCallback(
    (anchorOffset: number) =>
      planShotSplit({
        scriptText: text,
        rewriteTexts,
        anchorOffset,
        shotStartMs: startMs,
        shotEndMs: endMs,
        asrJson,
        exactAnchor: true,
      }),
    [text, rewriteTexts, startMs, endMs, asrJson],
  )
  const plan = useMemo(() => (cut > 0 ? planAt(cut) : undefined), [cut, planAt])

  const change = useCallback((next: number) => {
    setCut(next)
    setChanging(true)
    clearTimeout(timer.current)
    timer.current = window.setTimeout(() => setChanging(false), TRANSITION_MS)
  }, [])
  const leave = useCallback(() => {
    if (!confirming) change(0)
  }, [confirming, change])

  /** By the place among the characters of the rail. */
  const choose = (place: number) => {
    if (!canCut || confirming) return
    const offset = rail.offsets[place] ?? 0
    if (offset > 0 && offset === cut) return change(0)
    if (offset <= 0 || offset >= text.length) return toast(t('easyMixCompare.pickSplit'))
    const next = planAt(offset)
    if (!next.valid) return toast(next.reason || t('easyMixCompare.splitInvalid'))
    change(next.splitIdxForScript)
    onCut(next.splitTimeMs)
  }
  return {
    chars: rail.chars,
    canCut,
    cut,
    /** Among the characters of the rail; -1 while none is chosen. */
    cutPlace: cut > 0 ? rail.offsets.indexOf(cut) : -1,
    plan: plan?.valid ? plan : undefined,
    isCutting: cut > 0,
    changing,
    choose,
    leave,
    reset: useCallback(() => setCut(0), []),
  }
}

export type SplitMode = ReturnType<typeof useSplitMode>
