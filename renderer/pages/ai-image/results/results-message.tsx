import type { ReactNode } from 'react'
import { useI18n } from '../../../i18n/locale'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import { EmptyState, ErrorState } from '../../../ui/kit/states'
import './results-message.css'

export interface ResultsMessageProps {
  loading: boolean
  error: string
  title: string
  hint: string
  onRetry: () => void
  /** A way to begin. */
  example: ReactNode
}

/** What stands in place of results: they load, could not be loaded, or there are none yet. */
export function ResultsMessage({ loading, error, title, hint, onRetry, example }: ResultsMessageProps) {
  const { t } = useI18n()
  if (error) return <ErrorState className="ai-message" message={error} onRetry={onRetry} />
  if (loading)
    return (
      <p className="ai-message ai-message--loading" role="status">
        <DotsSpinner />
        {t('common.loading')}
      </p>
    )
  return (
    <EmptyState className="ai-message" title={title} hint={hint}>
      {example}
    </EmptyState>
  )
}
