import { classNames } from './class-names'

const MOST_BUTTONS = 5

/** Consecutive pages with the shown one in their middle, as far as there are any. */
function pagesAround(page: number, pages: number): number[] {
  const count = Math.min(MOST_BUTTONS, pages)
  const end = Math.min(pages, Math.max(1, page - Math.floor(count / 2)) + count - 1)
  return Array.from({ length: count }, (_, index) => end - count + 1 + index)
}

interface PageButtonsProps {
  label: string
  page: number
  pages: number
  disabled: boolean
  onPage: (page: number) => void
}

/** Leads from page to page of a long list. */
export function PageButtons({ label, page, pages, disabled, onPage }: PageButtonsProps) {
  return (
    <nav aria-label={label}>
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
  )
}
