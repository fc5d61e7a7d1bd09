import { useMemo } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useTitleBarHandlers } from '../../../shell/title-bar/handlers'
import { Button } from '../../../ui/kit/button'
import type { Compare } from '../compare/use-compare'

interface PageTitleBarOptions {
  pageKey: string
  compare: Compare
  flush: () => Promise<boolean>
  goHome: () => void
}

/** Leaving saves first; a compared shot has its name and its way out in the title bar. */
export function usePageTitleBar({ pageKey, compare, flush, goHome }: PageTitleBarOptions): void {
  const { t } = useI18n()
  const { target, chrome, close } = compare
  const isComparing = target !== undefined
  const isConfirming = chrome?.confirming ?? false
  const trailing = useMemo(
    () =>
      isComparing && (
        <Button
          variant="secondary"
          size="sm"
          disabled={isConfirming}
          data-testid="easy-mix-compare-exit"
          onClick={close}
        >
          {t('easyMix.preview.exit')}
        </Button>
      ),
    [isComparing, isConfirming, close, t],
  )
  const title = isComparing ? t(chrome ? 'easyMix.split.title' : 'easyMix.preview.title') : undefined
  useTitleBarHandlers({ onBack: flush, onHome: goHome, title, trailing: trailing || undefined }, pageKey)
}
