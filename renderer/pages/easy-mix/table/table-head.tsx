/*
 * Draws the head above the shots, with the actions that concern many shots at once. `TableHead`
 * picks the cells from the layout and the mode: a split being previewed replaces the whole head,
 * choosing clips swaps the source cell for `ClipChoice`, and a comparison leaves out the index and
 * script cells. The parts get the same props and hold no state; what can be clicked is mostly
 * worked out by the parent, and clicks go to `compare`, `clips`, `rewrite` or the callbacks.
 */
import type { TaskShot } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { Checkbox } from '../../../ui/kit/choices'
import { useToast } from '../../../ui/toast/toast'
import type { Compare } from '../compare/use-compare'
import type { MixPrepLayout } from '../document/mix-prep-layout'
import type { BatchRewrite } from '../script/batch-rewrite'
import { RewriteButtons } from '../script/rewrite-buttons'
import './table-head.css'
import type { ClipSaving } from './use-clip-saving'

/** All or some of those that can be marked. */
export const markOfAll = (count: number, all: number): boolean | 'mixed' =>
  count > 0 && count === all ? true : count > 0 && 'mixed'

export interface TableHeadProps {
  layout: MixPrepLayout
  noSource: boolean
  hasVideo: boolean
  busy: boolean
  splitting: boolean
  shots: readonly TaskShot[]
  compare: Compare
  clips: ClipSaving
  rewrite: BatchRewrite
  hasText: boolean
  /**
   * The parent sets it when at least one shot is rewritten and no restore is running.
   */
  canRestore: boolean
  onRestore: () => void
  /**
   * Comes from `markOfAll`: of four shots that can be marked, four give true, two give 'mixed' and
   * none gives false. With no shot to mark it is false too, not a full tick.
   */
  usesOriginal: boolean | 'mixed'
  onUseOriginal: (isUsed: boolean) => void
  canImport: boolean
  importing: boolean
  onImport: () => void
  canResetMaterials: boolean
  onResetMaterials: () => void
}

/**
 * The conditions for the cells have to agree with those in `ShotRow`, or the headings would stand
 * above the wrong columns. `noSource` and `clips.choosing` reach the rows as `rules.noSource` and
 * `rules.clipSaving`.
 */
export function TableHead(props: TableHeadProps) {
  const { layout, noSource, compare, clips } = props
  const { t } = useI18n()
  // Comes before everything else, so in this state neither the layout nor the choosing of clips
  // matters.
  if (compare.chrome) return <SplitHead compare={compare} />
  return (
    <header className="easy-mix-head">
      {layout === 'pro-prep' && !compare.target && (
        <div className="easy-mix-head__cell">
          <b>{t('easyMix.col.index')}</b>
        </div>
      )}
      {!noSource && (
        <div className="easy-mix-head__cell">
          {clips.choosing ? <ClipChoice {...props} /> : <SourceHead {...props} />}
        </div>
      )}
      {!clips.choosing && !compare.target && (
        <div className="easy-mix-head__cell">
          <ScriptHead {...props} />
        </div>
      )}
      {layout === 'wizard' && (
        <div className="easy-mix-head__cell">
          <MaterialsHead {...props} />
        </div>
      )}
      {layout === 'pro-prep' && !compare.target && <div className="easy-mix-head__cell" />}
    </header>
  )
}

/**
 * All three buttons are disabled while the split is being confirmed, so it can't be left or
 * restored halfway. Confirming also needs `canConfirm`.
 */
function SplitHead({ compare }: { compare: Compare }) {
  const { t } = useI18n()
  const { chrome } = compare
  // `TableHead` has checked this already, but on its own `compare`; here the check narrows the
  // type for the lines below.
  if (!chrome) return null
  return (
    <header className="easy-mix-head easy-mix-head--split" data-testid="easy-mix-split-head">
      <b>{t('easyMix.split.title')}</b>
      <Button
        variant="ghost"
        size="sm"
        disabled={chrome.confirming}
        data-testid="easy-mix-compare-zoom-toggle"
        onClick={compare.close}
      >
        {t('easyMix.split.exitPreview')}
      </Button>
      <Button
        variant="secondary"
        size="sm"
        disabled={chrome.confirming}
        data-testid="voiceover-preview-restore-split"
        onClick={chrome.onRestore}
      >
        {t('easyMix.split.restore')}
      </Button>
      <Button
        size="sm"
        busy={chrome.confirming}
        disabled={chrome.confirming || !chrome.canConfirm}
        data-testid="voiceover-preview-confirm-split"
        onClick={chrome.onConfirm}
      >
        {t(chrome.confirming ? 'easyMix.split.confirming' : 'easyMix.split.title')}
      </Button>
    </header>
  )
}

/**
 * The batch button explains itself with a title only when there is no video. When it is merely
 * busy, it is disabled without one.
 */
function SourceHead({ compare, clips, hasVideo, busy, splitting }: TableHeadProps) {
  const { t } = useI18n()
  return (
    <>
      <b>{t('easyMix.col.orig')}</b>
      {compare.target && (
        <Button
          variant="secondary"
          size="sm"
          disabled={splitting}
          data-testid="easy-mix-compare-zoom-toggle"
          onClick={compare.close}
        >
          {t('easyMix.split.exitPreview')}
        </Button>
      )}
      <Button
        variant="secondary"
        size="sm"
        disabled={!hasVideo || busy}
        title={hasVideo ? undefined : t('easyMix.clipSave.tip.noOriginal')}
        data-testid="easy-mix-clip-save-batch"
        onClick={() => {
          // The comparison ends first, so the two modes don't overlap. `start` also empties an
          // earlier choice.
          compare.close()
          clips.start()
        }}
      >
        {t('easyMix.clipSave.action.batch')}
      </Button>
    </>
  )
}

/**
 * Saving hands the clips over but doesn't end the choosing; that happens on cancel or once the
 * clips are queued. Ticking all replaces the choice, so its order becomes that of the table.
 */
function ClipChoice({ clips, shots, splitting }: TableHeadProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  // Shots without source video have no checkbox in their row. If they counted here, choosing every
  // possible shot would still show a mixed tick.
  const all = shots.filter(({ noSourceVideo }) => !noSourceVideo).map(({ shotId }) => shotId)
  const count = clips.chosenIds.length
  const save = () => {
    // Keeps the order of choice and drops ids whose shot is gone: the ids c, a, x with the shots
    // a, b, c give c, a.
    const chosen = clips.chosenIds.flatMap((id) => shots.find(({ shotId }) => shotId === id) ?? [])
    // The button is disabled while nothing is chosen, so this is for a choice whose shots have
    // since gone or lost their source video.
    if (!clips.save(chosen)) toast(t('easyMix.clipSave.tip.empty'))
  }
  return (
    <>
      <Checkbox
        checked={markOfAll(count, all.length)}
        disabled={!all.length}
        data-testid="easy-mix-clip-save-select-all"
        onCheckedChange={(checked) => clips.choose(checked ? all : [])}
      >
        {t('easyMix.clipSave.selectAll')}
      </Checkbox>
      <span className="easy-mix-head__note num" data-testid="easy-mix-clip-save-count">
        {count > 0 && t('easyMix.clipSave.selected', { count })}
      </span>
      <Button variant="ghost" size="sm" data-testid="easy-mix-clip-save-cancel" onClick={clips.stop}>
        {t('easyMix.clipSave.action.cancel')}
      </Button>
      <Button
        variant="soft"
        size="sm"
        disabled={!count || splitting}
        data-testid="easy-mix-clip-save-confirm"
        onClick={save}
      >
        {t('easyMix.clipSave.action.saveToCloud')}
      </Button>
    </>
  )
}

/**
 * Restoring has to wait for a rewrite that is starting and for a split, besides what `canRestore`
 * covers.
 */
function ScriptHead({ layout, rewrite, splitting, hasText, canRestore, onRestore }: TableHeadProps) {
  const { t } = useI18n()
  return (
    <>
      <b>{t('easyMix.col.script')}</b>
      {/* The button that cancels needs its room, and nothing can be reset meanwhile. */}
      {!rewrite.generating && (
        <Button
          variant="ghost"
          size="sm"
          disabled={!canRestore || rewrite.starting || splitting}
          data-testid="easy-mix-reset-script"
          onClick={onRestore}
        >
          {t('easyMix.reset')}
        </Button>
      )}
      <RewriteButtons rewrite={rewrite} layout={layout} disabled={splitting} hasText={hasText} />
    </>
  )
}

/**
 * The checkbox is disabled when no shot has source video, which includes an empty table, as
 * `every` is true there.
 */
function MaterialsHead(props: TableHeadProps) {
  const { shots, splitting, usesOriginal, importing } = props
  const { t } = useI18n()
  return (
    <>
      <b>{t('easyMix.col.mix')}</b>
      <Checkbox
        checked={usesOriginal}
        disabled={splitting || shots.every(({ noSourceVideo }) => noSourceVideo)}
        title={t('easyMix.useOriginal')}
        data-testid="easy-mix-use-original-all"
        onCheckedChange={props.onUseOriginal}
      >
        <span className="easy-mix-head__wide">{t('easyMix.useOriginal')}</span>
        <span className="easy-mix-head__narrow" aria-hidden="true">
          {t('easyMix.col.orig')}
        </span>
      </Checkbox>
      <Button
        variant="ghost"
        size="sm"
        disabled={!props.canResetMaterials}
        data-testid="easy-mix-reset-locals"
        onClick={props.onResetMaterials}
      >
        {t('easyMix.reset')}
      </Button>
      <Button
        variant="soft"
        size="sm"
        busy={importing}
        disabled={!props.canImport}
        data-testid="easy-mix-cloud-import"
        onClick={props.onImport}
      >
        {t(importing ? 'easyMix.cloudImport.importing' : 'easyMix.cloudImport.start')}
      </Button>
    </>
  )
}
