/*
 * Lets the user name all variants of a batch at once, either from one shared base with a number
 * added or one by one. The shared base and the single names are held in separate states, and
 * nameOf picks between them by mode, so the rows and the save button work from the same value.
 * Nothing leaves the dialog until save hands one entry for each variant to onSave. The rows are
 * windowed, so only those near the visible part of the list are rendered.
 */
import { CircleHelp } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import type { PreviewVariant } from '../../../../common/records/variant'
import { useI18n } from '../../../i18n/locale'
import { formatClock } from '../../../library/material/format'
import { CoverPicture } from '../../../playback/variant-player/cover-picture'
import { coverOf, type GrabbedCovers } from '../../../playback/variant-player/material-covers'
import { Modal, ModalFooter } from '../../../ui/kit/modal'
import { Segmented } from '../../../ui/kit/tabs'
import { useEscape } from '../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import { useRowWindow } from '../grid/use-row-window'
import { NameField } from './name-field'
import {
  cutVariantName,
  type RenamedVariant,
  unifiedVariantName,
  type VariantNames,
  variantDisplayName,
} from './variant-names'
import './batch-rename-dialog.css'

/**
 * Pixels from the top of one row to the top of the next. The row window, the height of the list
 * and the place of each row are all worked out from it, so 20 variants make a list of 1200 pixels
 * and the row at position 3 starts at 180.
 */
const ROW_PITCH = 60
const OVERSCAN_ROWS = 12

interface BatchRenameDialogProps {
  variants: readonly PreviewVariant[]
  names: VariantNames
  covers: GrabbedCovers
  onClose: () => void
  onSave: (renamed: RenamedVariant[]) => void
}

type Mode = 'unified' | 'separate'

/** Begins afresh each time; variants that change meanwhile keep what was typed. */
export function BatchRenameDialog({ variants, names, covers, onClose, onSave }: BatchRenameDialogProps) {
  const { t } = useI18n()
  const [mode, setMode] = useState<Mode>('unified')
  const [base, setBase] = useState('')
  // Filled once, when the dialog mounts, with the names as they are displayed, default ones
  // included. Keyed by the variant's index and not by its place in the list.
  const [typed, setTyped] = useState(
    () => new Map(variants.map(({ index }) => [index, variantDisplayName(names, index)])),
  )
  // The field it is attached to exists only in unified mode, which is the mode the dialog opens
  // in.
  const baseField = useOpeningFocus<HTMLInputElement>()
  useEscape(onClose)

  const switchTo = (next: Mode) => {
    // Going to separate names carries the unified ones over as a starting point: base "A" fills in
    // "A_1", "A_2" and so on, replacing what was typed before. A blank base leaves the typed names
    // alone. Going back to unified changes neither state.
    if (next === 'separate' && base.trim())
      setTyped(new Map(variants.map(({ index }) => [index, unifiedVariantName(base, index)])))
    setMode(next)
  }
  // A variant that arrived after the dialog opened has no typed entry and shows an empty field.
  const nameOf = (index: number) => (mode === 'unified' ? unifiedVariantName(base, index) : (typed.get(index) ?? ''))
  // Trimming waits until here, since the fields only limit the length and a space at the end may
  // be on its way to a next word. A blank base saves an empty name for every variant.
  const save = () => onSave(variants.map(({ index }) => ({ index, name: cutVariantName(nameOf(index)) })))
  return (
    <Modal
      open
      width="600px"
      className="batch-rename"
      title={t('batchRename.title')}
      testId="batch-rename-dialog"
      onClose={onClose}
      footer={<ModalFooter confirmLabel={t('batchRename.save')} onCancel={onClose} onConfirm={save} />}
    >
      <div className="batch-rename__setting">
        <span>{t('batchRename.modeLabel')}</span>
        <Segmented
          label={t('batchRename.modeLabel')}
          tabs={[
            { value: 'separate', label: t('batchRename.modeSeparate'), testId: 'batch-rename-mode-separate' },
            { value: 'unified', label: t('batchRename.modeUnified'), testId: 'batch-rename-mode-unified' },
          ]}
          value={mode}
          onChange={switchTo}
        />
        <CircleHelp className="i" data-instant-tip={t('batchRename.unifiedHint')} />
      </div>
      {mode === 'unified' && (
        <div className="batch-rename__setting">
          <span>{t('batchRename.videoNameLabel')}</span>
          <NameField
            ref={baseField}
            aria-label={t('batchRename.videoNameLabel')}
            placeholder={t('batchRename.videoNamePlaceholder')}
            data-testid="batch-rename-unified-input"
            value={base}
            onValueChange={setBase}
          />
        </div>
      )}
      <div className="batch-rename__head">
        <span>{t('batchRename.colVideo')}</span>
        <span>{t('batchRename.colDuration')}</span>
        <span>{t('batchRename.colRename')}</span>
      </div>
      <VariantRows {...{ variants, covers }}>
        {({ index }) =>
          mode === 'unified' ? (
            <span className="cut" title={nameOf(index)} data-testid={`batch-rename-preview-${index}`}>
              {nameOf(index) || <i>{t('batchRename.previewPlaceholder')}</i>}
            </span>
          ) : (
            <NameField
              aria-label={t('mixPreview.variant.defaultName', { index })}
              placeholder={t('mixPreview.variant.defaultName', { index })}
              data-testid={`batch-rename-input-${index}`}
              value={nameOf(index)}
              onValueChange={(name) => setTyped((now) => new Map(now).set(index, name))}
            />
          )
        }
      </VariantRows>
    </Modal>
  )
}

interface VariantRowsProps extends Pick<BatchRenameDialogProps, 'variants' | 'covers'> {
  /**
   * Called for each rendered row to fill its last column, so the rows need not know the naming
   * mode.
   */
  children: (variant: PreviewVariant) => ReactNode
}

function VariantRows({ variants, covers, children }: VariantRowsProps) {
  // Only the rows from first up to, but not including, last are rendered. The inner box keeps the
  // full height so that the scroll bar fits the whole list, and a row's top adds first to its
  // place in the slice.
  const { scroller, first, last } = useRowWindow({
    overscan: OVERSCAN_ROWS,
    assumed: { width: 544, height: 360 },
    layout: () => ({ count: variants.length, pitch: ROW_PITCH }),
  })
  return (
    <div ref={scroller} className="batch-rename__list scroll" data-testid="batch-rename-list">
      <div style={{ height: variants.length * ROW_PITCH }}>
        {variants.slice(first, last).map((variant, place) => (
          <div
            key={variant.id}
            className="batch-rename__row"
            style={{ top: (first + place) * ROW_PITCH }}
            data-testid={`batch-rename-row-${variant.index}`}
          >
            <Cover {...{ variant, covers }} />
            <span className="num">{formatClock(Math.round(variant.durationSeconds))}</span>
            {children(variant)}
          </div>
        ))}
      </div>
    </div>
  )
}

function Cover({ variant, covers }: { variant: PreviewVariant; covers: GrabbedCovers }) {
  const { t } = useI18n()
  // The text stands in only when there is neither a picture address nor a sprite.
  const { url, sprite } = coverOf(variant, covers)
  return (
    <span className="batch-rename__cover" data-testid={`batch-rename-cover-${variant.index}`}>
      {!url && !sprite && t('batchRename.noCover')}
      <CoverPicture {...{ url, sprite }} />
    </span>
  )
}
