import { ChevronLeft, ChevronRight } from 'lucide-react'
import { type KeyboardEvent, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button, IconButton } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { PageButtons } from '../../../ui/kit/page-buttons'
import { TextInput } from '../../../ui/kit/text-fields'
import { PAGE_SIZE, pageCount } from '../document/remote-list'
import './pager.css'

interface PagerProps {
  page: number
  total: number
  summaryKey: 'recycleBin.rangeSummary' | 'mixCloud.business.rangeSummary'
  disabled?: boolean
  /** With a field that leads to any page. */
  jump?: boolean
  onPage: (page: number) => void
}

export function Pager({ page: wanted, total, summaryKey, disabled = false, jump = false, onPage }: PagerProps) {
  const { t } = useI18n()
  if (total <= 0) return null
  const pages = pageCount(total)
  const page = Math.min(wanted, pages)
  const range = { start: (page - 1) * PAGE_SIZE + 1, end: Math.min(page * PAGE_SIZE, total), total }
  const step = (to: number) => ({ disabled: disabled || to < 1 || to > pages, onClick: () => onPage(to) })
  return (
    <footer className={classNames('drive-pager num', jump && 'drive-pager--jump')}>
      <span className="drive-pager__range">{t(summaryKey, range)}</span>
      {jump ? (
        <IconButton label={t('recycleBin.prevPage')} {...step(page - 1)}>
          <ChevronLeft className="i" />
        </IconButton>
      ) : (
        <Button variant="secondary" size="sm" {...step(page - 1)}>
          {t('recycleBin.prevPage')}
        </Button>
      )}
      <PageButtons label={t('recycleBin.paginationAria')} {...{ page, pages, disabled, onPage }} />
      {jump ? (
        <>
          <IconButton label={t('recycleBin.nextPage')} {...step(page + 1)}>
            <ChevronRight className="i" />
          </IconButton>
          <PageField key={page} page={page} pages={pages} onPage={onPage} />
        </>
      ) : (
        <Button variant="secondary" size="sm" {...step(page + 1)}>
          {t('recycleBin.nextPage')}
        </Button>
      )}
    </footer>
  )
}

function PageField({ page, pages, onPage }: { page: number; pages: number; onPage: (page: number) => void }) {
  const { t } = useI18n()
  const [text, setText] = useState(String(page))
  const commit = () => {
    const typed = Number(text)
    if (!Number.isFinite(typed)) return setText(String(page))
    const target = Math.min(pages, Math.max(1, typed))
    setText(String(target))
    if (target !== page) onPage(target)
  }
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Enter') commit()
  }
  return (
    <div className="drive-pager__jump">
      {t('mixCloud.page.jump')}
      <TextInput
        inputMode="numeric"
        aria-label={t('mixCloud.page.jump')}
        value={text}
        onFocus={(event) => event.target.select()}
        onChange={(event) => setText(event.target.value.replace(/\D/g, ''))}
        onBlur={commit}
        onKeyDown={onKeyDown}
      />
      {t('mixCloud.page.unit', { total: pages })}
    </div>
  )
}
