import { Download } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { type ReplaceResultEntry, readyEntries } from './result-entries'

export interface GalleryHeadProps {
  total: number
  entries: readonly ReplaceResultEntry[]
  /** Nothing while no results are being chosen. */
  selected: ReadonlySet<string> | undefined
  saving: boolean
  onSelect: (keys: ReadonlySet<string> | undefined) => void
  onSave: (entries: readonly ReplaceResultEntry[]) => void
}

export function GalleryHead({ total, entries, selected, saving, onSelect, onSave }: GalleryHeadProps) {
  const { t } = useI18n()
  const ready = readyEntries(entries)
  const chosen = ready.filter(({ key }) => selected?.has(key))
  return (
    <header className="ai-results__head">
      <h2>{t('aiImage.results')}</h2>
      {total > 0 && <small className="num">{t('aiImage.gallery.total', { total })}</small>}
      {selected ? (
        <>
          <Button
            variant="ghost"
            size="sm"
            className="ai-results__end"
            disabled={!ready.length}
            onClick={() => onSelect(new Set(ready.map(({ key }) => key)))}
          >
            {t('aiImage.selectAll')}
          </Button>
          <Button variant="ghost" size="sm" disabled={saving} onClick={() => onSelect(undefined)}>
            {t('common.cancel')}
          </Button>
          <Button size="sm" busy={saving} disabled={saving || !chosen.length} onClick={() => onSave(chosen)}>
            {!saving && <Download className="i i-14" />}
            {t('common.download')}
          </Button>
        </>
      ) : (
        <Button
          variant="secondary"
          size="sm"
          className="ai-results__end"
          disabled={!ready.length}
          onClick={() => onSelect(new Set())}
        >
          <Download className="i i-14" />
          {t('aiImage.batchDownload')}
        </Button>
      )}
    </header>
  )
}
