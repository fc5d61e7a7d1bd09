import { X } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import { scrollAcross } from '../../../ui/kit/scroll-across'
import './selected-picks-bar.css'

export interface Pick {
  id: string
  name: string
}

interface SelectedPicksBarProps {
  items: readonly Pick[]
  locatedId?: string
  onLocate: (id: string) => void
  onRemove: (item: Pick) => void
  testIdPrefix: string
}

/** A chip for each chosen item. It leads to its row, and can take the item out. */
export function SelectedPicksBar({ items, locatedId, onLocate, onRemove, testIdPrefix }: SelectedPicksBarProps) {
  const { t } = useI18n()
  if (!items.length) return null
  return (
    <div className="easy-mix-picks" data-testid={`${testIdPrefix}-selected`}>
      {t('selectedPicks.label')}
      <ul className="easy-mix-picks__list scroll" onWheel={scrollAcross}>
        {items.map((item) => {
          const { id, name } = item
          return (
            <li key={id} className={classNames('easy-mix-picks__chip', id === locatedId && 'is-located')}>
              <button
                type="button"
                className="cut"
                title={t('selectedPicks.locate', { name })}
                data-testid={`${testIdPrefix}-pick-${id}`}
                onClick={() => onLocate(id)}
              >
                {name}
              </button>
              <button
                type="button"
                className="easy-mix-picks__remove"
                title={t('easyMixCompare.remove')}
                aria-label={t('selectedPicks.remove', { name })}
                data-testid={`${testIdPrefix}-remove-${id}`}
                onClick={() => onRemove(item)}
              >
                <X className="i i-12" />
              </button>
            </li>
          )
        })}
      </ul>
    </div>
  )
}
