import { RotateCw, TriangleAlert } from 'lucide-react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import './playback-notice.css'

/** Over the picture: what can't be played, and a way to try it again. */
export function PlaybackNotice({ text, onRetry }: { text: string; onRetry: () => void }) {
  const { t } = useI18n()
  return (
    <div className="playback-notice ui-dark" role="alert" data-testid="mix-preview-decoder-status">
      <TriangleAlert className="i" />
      <span>{text}</span>
      <Button
        variant="secondary"
        size="sm"
        onClick={(event) => {
          event.stopPropagation()
          onRetry()
        }}
      >
        <RotateCw className="i i-12" />
        {t('common.retry')}
      </Button>
    </div>
  )
}
