/*
 * Lists the shots of the shown variant as rows that can be clicked to play them, with a second
 * button for editing the material. It keeps no selection of its own: the active row comes from
 * activeKey, and clicks go to the parent with the whole row. Its only state is whether the list is
 * being scrolled, which puts a class on the list.
 */
import { Scissors } from 'lucide-react'
import { memo } from 'react'
import { useI18n } from '../../../i18n/locale'
import { formatClock } from '../../../library/material/format'
import { CoverPicture } from '../../../playback/variant-player/cover-picture'
import { classNames } from '../../../ui/kit/class-names'
import type { StructureRow } from './structure-rows'
import { useScrollActivity } from './use-scroll-activity'
import './variant-structure-strip.css'

export interface VariantStructureStripProps {
  /**
   * Keys must differ within the list, since they serve both as React keys and to find the active
   * row.
   */
  rows: readonly StructureRow[]
  /** Key of the shot that is on screen. */
  activeKey?: string
  /**
   * Gets the whole row, since playing a shot needs its start and duration as well as its key.
   */
  onSelectRow: (row: StructureRow) => void
  /**
   * Reached only from rows with a storyboardClipId, as the others have no edit button.
   */
  onEditMaterial: (row: StructureRow) => void
}

/** The shots of the variant in the player. */
export const VariantStructureStrip = memo(function VariantStructureStrip(props: VariantStructureStripProps) {
  const { rows, activeKey, onSelectRow, onEditMaterial } = props
  const { t } = useI18n()
  // Each scroll event restarts the timer, so the class stays until 800 ms after the last one.
  const { isScrolling, onScroll } = useScrollActivity()
  return (
    <aside className="structure-strip" data-testid="mix-variant-structure">
      <h3>{t('mixPreview.structure.title')}</h3>
      <div
        className={classNames('structure-strip__list scroll', isScrolling && 'is-scrolling')}
        data-testid="mix-variant-structure-scroll"
        onScroll={onScroll}
      >
        {rows.map((row) => (
          <Row
            key={row.key}
            row={row}
            isActive={row.key === activeKey}
            onSelect={() => onSelectRow(row)}
            onEdit={() => onEditMaterial(row)}
          />
        ))}
      </div>
    </aside>
  )
})

interface RowProps {
  row: StructureRow
  isActive: boolean
  onSelect: () => void
  onEdit: () => void
}

/**
 * The two buttons are siblings, not nested, so a click on edit does not also select the row. Rows
 * that are not active get a veil over their picture.
 */
function Row({ row, isActive, onSelect, onEdit }: RowProps) {
  const { t } = useI18n()
  // The label goes into the test ids as well, so a change to its wording or to the language
  // changes them too.
  const { label, title, startSeconds, durationSeconds, coverUrl, coverSprite, storyboardClipId } = row
  return (
    <div className={classNames('structure-row', isActive && 'is-active')}>
      <button
        type="button"
        className="structure-row__main"
        title={title}
        data-testid={`mix-variant-structure-${label}`}
        data-start-seconds={startSeconds.toFixed(2)}
        data-selected={isActive}
        onClick={onSelect}
      >
        <span className="structure-row__picture">
          <CoverPicture url={coverUrl} sprite={coverSprite} />
          {!isActive && <span data-testid={`mix-variant-structure-veil-${label}`} />}
        </span>
        <span className="structure-row__text num">
          <b className="cut">{label}</b>
          <span>{formatClock(durationSeconds)}</span>
        </span>
      </button>
      {storyboardClipId && (
        <button
          type="button"
          className="structure-row__edit"
          data-instant-tip={t('mixPreview.structure.editHint')}
          data-testid={`mix-variant-structure-edit-${label}`}
          onClick={onEdit}
        >
          <Scissors className="i i-12" />
          <span className="cut">{t('mixPreview.structure.edit')}</span>
        </button>
      )}
    </div>
  )
}
