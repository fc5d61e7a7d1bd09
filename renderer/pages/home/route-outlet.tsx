import { MessageSquareText } from 'lucide-react'
import { BenefitsPanel } from '../../account/benefits-panel'
import { TeamPanel } from '../../account/team/team-panel'
import { useI18n } from '../../i18n/locale'
import { openFeedbackDialog } from '../../shell/feedback/feedback-dialog'
import { useTaskCenter } from '../../task-center/task-center-provider'
import { ComingSoon, type Purpose } from '../coming-soon'
import { CloudProjects } from './cloud-projects'
import { NAV_ACCOUNT_ITEMS, routeIcon, routeTitleKey, type WorkbenchRoute } from './routes'

interface OutletProps {
  route: WorkbenchRoute
  onNavigate: (route: WorkbenchRoute) => void
}

const PURPOSES: Readonly<Record<WorkbenchRoute, Purpose>> = {
  'viral-clone': 'comingSoon.batchMix',
  'ai-film': 'home.feature.ai-film.desc',
  'ai-live': 'home.feature.ai-live.desc',
  'image-replace': 'home.feature.smart-slice.desc',
  'image-hot-cover': 'comingSoon.image',
  'image-product-set': 'comingSoon.image',
  'image-detail-page': 'comingSoon.image',
  voice: 'comingSoon.voice',
}

export function RouteOutlet({ route, onNavigate }: OutletProps) {
  const { t } = useI18n()
  if (route === 'team') return <TeamPanel />
  if (route === 'benefits') return <BenefitsPanel />
  if (route === 'mix') return <CloudProjects />
  if (route === 'home') return <Welcome onNavigate={onNavigate} />
  return <ComingSoon title={t(routeTitleKey(route))} purpose={PURPOSES[route]} />
}

function Welcome({ onNavigate }: Pick<OutletProps, 'onNavigate'>) {
  const { t } = useI18n()
  const { openDrawer } = useTaskCenter()
  return (
    <ComingSoon title={t('home.create.title')} purpose="comingSoon.create">
      <div className="shortcuts">
        {NAV_ACCOUNT_ITEMS.map((item) => {
          const Icon = routeIcon(item)
          return (
            <button key={item} type="button" onClick={item === 'tasks' ? openDrawer : () => onNavigate(item)}>
              <Icon className="i i-24" />
              {t(routeTitleKey(item))}
            </button>
          )
        })}
        <button type="button" onClick={openFeedbackDialog}>
          <MessageSquareText className="i i-24" />
          {t('feedback.title')}
        </button>
      </div>
    </ComingSoon>
  )
}
