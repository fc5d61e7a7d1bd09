import { useI18n } from '../../i18n/locale'

/** A spinning ring in the middle of what is still being fetched. */
export function PageLoading({ testId = 'page-loading' }: { testId?: string }) {
  const { t } = useI18n()
  return (
    <div className="page-loading" role="status" aria-label={t('common.loading')} data-testid={testId}>
      <div className="page-loading__ring" />
    </div>
  )
}
