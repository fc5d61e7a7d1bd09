import { ChevronLeft, ChevronRight } from 'lucide-react'
import { type KeyboardEvent, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button, IconButton } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { TextInput } from '../../../ui/kit/text-fields'
import { PAGE_SIZE, pageCount } from '../document/remote-list'
import './pager.css'

const MOST_BUTTONS = 5

/** Consecutive pages with the shown one in their middle, as far as there are any. */
function pagesAround(page: number, pages: number): number[] {
  const count = Math.min(MOST_BUTTONS, pages)
  const end = Math.min(pages, Math.max(1, page - Math.floor(count / 2)) + count - 1)
  return Array.from({ length: count }, (_, index) => end - count + 1 + index)
}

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
      <nav aria-label={t('recycleBin.paginationAria')}>
        {pagesAround(page, pages).map((number) => (
          <button
            key={number}
            type="button"
            className={classNames('ib', number === page && 'is-active')}
            aria-current={number === page ? 'page' : undefined}
            disabled={disabled}
            onClick={() => onPage(number)}
          >
            {number}
          </button>
        ))}
      </nav>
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
