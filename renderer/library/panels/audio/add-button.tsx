import { Plus } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'

export interface AddButtonProps {
  id: string | number
  name: string
  onAdd: () => void
}

export function AddButton({ id, name, onAdd }: AddButtonProps) {
  const { t } = useI18n()
  return (
    <button
      type="button"
      className="library-panel__add"
      aria-label={t('mixAudio.addToTrackAria', { name })}
      title={t('mixAudio.addToTrack')}
      data-testid="mix-music-add"
      data-material-id={id}
      onPointerDown={(event) => event.stopPropagation()}
      onClick={(event) => {
        event.stopPropagation()
        onAdd()
      }}
    >
      <Plus className="i i-14" />
    </button>
  )
}
