import { Upload, X } from 'lucide-react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'

interface PickerHeaderProps {
  title: string
  hint: string
  count: number
  onLocate: () => void
  onClose: () => void
}

export function PickerHeader({ title, hint, count, onLocate, onClose }: PickerHeaderProps) {
  const { t } = useI18n()
  return (
    <header className="asset-picker__header">
      <span className="asset-picker__sign">
        <Upload className="i i-20" />
      </span>
      <div>
        <h2>{title}</h2>
        <p>{hint}</p>
      </div>
      <Button
        variant="soft"
        size="sm"
        className="num"
        title={t('aiFilm.picker.locateSelected')}
        disabled={count === 0}
        onClick={onLocate}
      >
        {t('aiFilm.picker.selectedCount', { count })}
      </Button>
      <button type="button" className="ui-modal__close" aria-label={t('common.close')} onClick={onClose}>
        <X className="i i-18" />
      </button>
    </header>
  )
}
