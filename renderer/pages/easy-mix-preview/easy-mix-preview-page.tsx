/*
 * Shows a single message with a button that leads back; the page does not navigate itself but
 * calls `onNavigateHome` and leaves the rest to its owner.
 */
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { EmptyState } from '../../ui/kit/states'

export interface EasyMixPreviewPageProps {
  onNavigateHome: () => void
}

export function EasyMixPreviewPage({ onNavigateHome }: EasyMixPreviewPageProps) {
  const { t } = useI18n()
  return (
    <EmptyState className="page-message" title={t('pageTitle.noPreviewConfig')}>
      <Button variant="secondary" onClick={onNavigateHome}>
        {t('common.back')}
      </Button>
    </EmptyState>
  )
}
