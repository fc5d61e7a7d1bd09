import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import { EmptyState, ErrorState } from '../../../ui/kit/states'
import './results-message.css'

export interface ResultsMessageProps {
  loading: boolean
  error: string
  title: string
  hint: string
  onRetry: () => void
  onUseExample: () => void
}

/** What stands in place of results: they load, could not be loaded, or there are none yet. */
export function ResultsMessage({ loading, error, title, hint, onRetry, onUseExample }: ResultsMessageProps) {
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
      <Button variant="soft" size="sm" className="ai-message__example" onClick={onUseExample}>
        {t('aiImage.example.use')}
      </Button>
    </EmptyState>
  )
}
