import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import type { MixPrepLayout } from '../document/mix-prep-layout'
import type { BatchRewrite } from './batch-rewrite'

interface RewriteButtonsProps {
  rewrite: BatchRewrite
  layout: MixPrepLayout
  /** A split is being saved. */
  disabled: boolean
  /** Some shot has a text to rewrite. */
  hasText: boolean
}

export function RewriteButtons({ rewrite, layout, disabled, hasText }: RewriteButtonsProps) {
  const { generating, starting, controls } = rewrite
  const { t } = useI18n()
  const reason = generating ? t('easyMix.rewrite.busyTitle') : hasText ? undefined : t('easyMix.rewrite.needScript')
  return (
    <>
      {(generating || controls.cancelling) && (
        <Button
          variant="ghost"
          size="sm"
          disabled={!controls.canCancel}
          title={controls.canCancel ? t('easyMix.rewrite.cancelTitle') : undefined}
          data-testid="easy-mix-cancel-rewrite"
          onClick={controls.cancel}
        >
          {t(controls.cancelling ? 'easyMix.rewrite.cancelling' : 'easyMix.rewrite.cancel')}
        </Button>
      )}
      <Button
        variant="soft"
        size="sm"
        busy={generating}
        disabled={generating || starting || disabled || !hasText}
        title={reason}
        data-testid="easy-mix-one-click-rewrite"
        onClick={controls.start}
      >
        {generating
          ? t('easyMix.rewrite.running')
          : t(layout === 'wizard' ? 'easyMix.rewrite.startAll' : 'easyMix.rewrite.start')}
      </Button>
    </>
  )
}
