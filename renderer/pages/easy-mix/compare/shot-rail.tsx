/*
 * Feeds the split state of a shot into the script rail: `cutPlace` becomes the marked gap, a click
 * goes to `choose`, and the time picks the character to highlight.
 */
import type { TaskShot } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { isShotScriptEmpty } from '../../../model/new-project/shots'
import { spokenChar } from './rail-text'
import { ScriptSplitRail } from './script-split-rail'
import type { SplitMode } from './use-split-mode'

interface ShotRailProps {
  split: SplitMode
  /** Of the source video. */
  timeMs: number
  half?: 'left' | 'right'
  structureLocked: boolean
  splitConfirming: boolean
  texts: { scriptText: string; rewriteTexts: readonly string[] }
}

/**
 * One shared empty set, so that renders without a cut don't create a new one.
 */
const NO_CUTS: ReadonlySet<number> = new Set()

export function ShotRail({ split, timeMs, half, structureLocked, splitConfirming, texts }: ShotRailProps) {
  const { t } = useI18n()
  if (structureLocked) return null
  const { chars, cutPlace, canCut, choose } = split
  // While one half plays, only its own characters can light up: with a cut at 3 of 8, the left
  // half searches indexes 0 to 2 and the right one 3 to 7.
  const from = half === 'right' ? Math.max(0, cutPlace) : 0
  const to = half === 'left' ? cutPlace : chars.length
  const isSilent = isShotScriptEmpty(texts as Pick<TaskShot, 'scriptText' | 'rewriteTexts'>)
  return (
    <div data-testid="easy-mix-compare-script-under-orig">
      <ScriptSplitRail
        chars={chars}
        highlightIndex={spokenChar(chars, timeMs, from, to)}
        followTimeMs={timeMs}
        cutGapOffsets={cutPlace > 0 ? new Set([cutPlace]) : NO_CUTS}
        onToggleGap={choose}
        disabled={!canCut || splitConfirming}
        emptyText={t(isSilent ? 'easyMixCompare.noVoiceText' : 'easyMixCompare.noCopy')}
        tip={cutPlace > 0 ? t('easyMixCompare.reselectSplit') : undefined}
        testId="voiceover-preview-script"
      />
    </div>
  )
}
