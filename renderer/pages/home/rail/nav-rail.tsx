import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import { NAV_GROUPS, type NavItem, routeIcon, routeTitleKey, type WorkbenchRoute } from '../routes'
import './nav-rail.css'
import { OfficialSiteButton, SettingsMenu, UserMenu } from './rail-footer'
import { WorkbenchBrandCard } from './team-card'

export interface NavRailProps {
  route: WorkbenchRoute
  collapsed: boolean
  onNavigate: (route: WorkbenchRoute) => void
}

export function NavRail({ route, collapsed, onNavigate }: NavRailProps) {
  const { t } = useI18n()
  return (
    <aside className="rail" data-collapsed={collapsed}>
      <WorkbenchBrandCard collapsed={collapsed} active={route === 'team'} onOpenTeam={() => onNavigate('team')} />
      <nav className="rail__body scroll">
        {NAV_GROUPS.map(({ title, routes }) => (
          <section key={title ?? 'home'}>
            {title && <h2>{t(title)}</h2>}
            {routes.map((item) => (
              <NavRailItem
                key={item}
                item={item}
                active={item === route}
                collapsed={collapsed}
                onNavigate={onNavigate}
              />
            ))}
          </section>
        ))}
      </nav>
      <footer className="rail__foot">
        <SettingsMenu />
        <OfficialSiteButton />
        <UserMenu onNavigate={onNavigate} />
      </footer>
    </aside>
  )
}

interface NavRailItemProps extends Pick<NavRailProps, 'collapsed' | 'onNavigate'> {
  item: NavItem
  active: boolean
}

function NavRailItem({ item, active, collapsed, onNavigate }: NavRailItemProps) {
  const { t } = useI18n()
  const Icon = routeIcon(item)
  const label = t(routeTitleKey(item))
  return (
    <button
      type="button"
      className={classNames('rail__item', active && 'is-active')}
      aria-current={active ? 'page' : undefined}
      aria-label={label}
      {...(collapsed && { 'data-instant-tip': label, 'data-instant-tip-side': 'right' })}
      onClick={() => onNavigate(item)}
    >
      <Icon className="i i-18" />
      <span className="cut">{label}</span>
    </button>
  )
}
