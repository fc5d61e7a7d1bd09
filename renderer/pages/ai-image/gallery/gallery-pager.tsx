import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'

const MOST_BUTTONS = 5

/** The pages that have a button: those around the current one, as far as there are any. */
function shownPages(page: number, pages: number): number[] {
  const count = Math.min(MOST_BUTTONS, pages)
  const first = Math.min(Math.max(1, page - 2), pages - count + 1)
  return Array.from({ length: count }, (_, index) => first + index)
}

export interface GalleryPagerProps {
  page: number
  pages: number
  total: number
  pageSize: number
  loading: boolean
  onChange: (page: number) => void
}

export function GalleryPager({ page, pages, total, pageSize, loading, onChange }: GalleryPagerProps) {
  const { t } = useI18n()
  const first = (page - 1) * pageSize + 1
  const last = Math.min(total, page * pageSize)
  return (
    <footer className="gallery-pager num">
      {t('aiImage.gallery.range', { first, last, total })}
      <Button variant="ghost" size="sm" disabled={loading || page <= 1} onClick={() => onChange(page - 1)}>
        {t('aiImage.gallery.previousPage')}
      </Button>
      <nav aria-label={t('aiImage.gallery.pages')}>
        {shownPages(page, pages).map((number) => (
          <button
            key={number}
            type="button"
            className={classNames('ib', number === page && 'is-active')}
            aria-current={number === page ? 'page' : undefined}
            disabled={loading}
            onClick={() => number !== page && onChange(number)}
          >
            {number}
          </button>
        ))}
      </nav>
      <Button variant="ghost" size="sm" disabled={loading || page >= pages} onClick={() => onChange(page + 1)}>
        {t('aiImage.gallery.nextPage')}
      </Button>
    </footer>
  )
}
