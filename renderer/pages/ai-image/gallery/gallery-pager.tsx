import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { PageButtons } from '../../../ui/kit/page-buttons'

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
      <PageButtons
        label={t('aiImage.gallery.pages')}
        {...{ page, pages }}
        disabled={loading}
        onPage={(number) => number !== page && onChange(number)}
      />
      <Button variant="ghost" size="sm" disabled={loading || page >= pages} onClick={() => onChange(page + 1)}>
        {t('aiImage.gallery.nextPage')}
      </Button>
    </footer>
  )
}
