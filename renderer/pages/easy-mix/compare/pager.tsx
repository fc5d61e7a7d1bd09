import { ChevronLeft, ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { IconButton } from '../../../ui/kit/button'
import './pager.css'

interface PagerProps {
  previous: string
  next: string
  onPrevious?: () => void
  onNext?: () => void
  /** What the test ids of the three parts have in common. */
  testIds: { previous: string; next: string; count: string; pager?: string }
  children: ReactNode
}

/** One of many: without a handler its button is off. */
export function Pager({ previous, next, onPrevious, onNext, testIds, children }: PagerProps) {
  return (
    <span className="easy-mix-pager" data-testid={testIds.pager}>
      <IconButton label={previous} disabled={!onPrevious} data-testid={testIds.previous} onClick={onPrevious}>
        <ChevronLeft className="i" />
      </IconButton>
      <span className="num" data-testid={testIds.count}>
        {children}
      </span>
      <IconButton label={next} disabled={!onNext} data-testid={testIds.next} onClick={onNext}>
        <ChevronRight className="i" />
      </IconButton>
    </span>
  )
}
