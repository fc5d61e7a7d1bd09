import { ArrowRight } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import { routeIcon, type WorkbenchRoute } from '../routes'
import './feature-shortcuts.css'

const SHORTCUTS = [
  { id: 'viral-clone', text: 'clipWorkbench', route: null },
  { id: 'ai-film', text: 'ai-film', route: 'ai-film' },
  { id: 'smart-slice', text: 'smart-slice', route: 'image-replace' },
  { id: 'ai-live', text: 'ai-live', route: 'ai-live' },
] as const

interface FeatureShortcutsProps {
  onStartBlank: () => void
  onNavigate: (route: WorkbenchRoute) => void
}

/** The main tools. The first begins with an empty task, and is dark as the editor that it leads to. */
export function FeatureShortcuts({ onStartBlank, onNavigate }: FeatureShortcutsProps) {
  const { t } = useI18n()
  return (
    // biome-ignore lint/a11y/useSemanticElements: buttons, not fields
    <div className="home-features" role="group" aria-label={t('home.feature.aria')} data-home-part="features">
      {SHORTCUTS.map(({ id, text, route }) => {
        const Icon = routeIcon(id)
        return (
          <button
            key={id}
            type="button"
            className={classNames('home-feature', !route && 'home-feature--editor')}
            onClick={() => (route ? onNavigate(route) : onStartBlank())}
          >
            <Icon className="i i-24 home-feature__icon" />
            {!route && <span className="tag tag--hot">{t('home.feature.badge.hot')}</span>}
            <span className="home-feature__text">
              <strong>{t(`home.feature.${text}.title`)}</strong>
              {t(`home.feature.${text}.desc`)}
            </span>
            <ArrowRight className="i i-18 home-feature__arrow" />
          </button>
        )
      })}
    </div>
  )
}
