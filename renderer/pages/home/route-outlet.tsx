import type { ReactElement } from 'react'
import { useI18n } from '../../i18n/locale'
import { FetchedPage, PageSource } from '../../shell/fetched-page'
import { ComingSoon } from '../coming-soon'
import { HomeDashboardPage } from './dashboard/home-dashboard-page'
import { routeTitleKey, type WorkbenchRoute } from './routes'

// The home page comes with the workbench, since it is what everybody sees first; the others come when they are opened.
const batchMix = new PageSource(async () => (await import('./batch-mix/batch-mix-route-page')).BatchMixRoutePage)
const replicate = new PageSource(
  async () => (await import('../viral-replicate/viral-replicate-page')).ViralReplicatePage,
)
const image = new PageSource(async () => (await import('../ai-image/ai-image-page')).AiImagePage)
const drive = new PageSource(async () => (await import('../cloud-drive/cloud-drive-page')).CloudDrivePage)
const voice = new PageSource(async () => (await import('../voice-clone/voice-clone-page')).VoiceClonePage)
const benefits = new PageSource(async () => (await import('../../account/benefits-panel')).BenefitsPanel)
const team = new PageSource(async () => (await import('../../account/team/team-panel')).TeamPanel)

const PAGES: Readonly<Record<WorkbenchRoute, ReactElement>> = {
  'viral-clone': <FetchedPage source={batchMix} props={{}} />,
  'ai-film': <FetchedPage source={replicate} props={{}} />,
  'image-replace': <FetchedPage source={image} props={{ initialCategory: 4 }} />,
  'image-hot-cover': <FetchedPage source={image} props={{ initialCategory: 1 }} />,
  'image-product-set': <FetchedPage source={image} props={{ initialCategory: 2 }} />,
  'image-detail-page': <FetchedPage source={image} props={{ initialCategory: 3 }} />,
  'smart-slice': <FetchedPage source={image} props={{ titleKey: 'nav.item.smart-slice' }} />,
  mix: <FetchedPage source={drive} props={{}} />,
  voice: <FetchedPage source={voice} props={{}} />,
  benefits: <FetchedPage source={benefits} props={{}} />,
  team: <FetchedPage source={team} props={{}} />,
}

interface RouteOutletProps {
  route: WorkbenchRoute
  onNavigate: (route: WorkbenchRoute) => void
}

export function RouteOutlet({ route, onNavigate }: RouteOutletProps) {
  const { t } = useI18n()
  if (route === 'home') return <HomeDashboardPage onNavigate={onNavigate} />
  if (Object.hasOwn(PAGES, route)) return PAGES[route]
  return (
    <ComingSoon
      title={t(routeTitleKey(route))}
      purpose={route === 'ai-live' ? 'home.feature.ai-live.desc' : undefined}
    />
  )
}
