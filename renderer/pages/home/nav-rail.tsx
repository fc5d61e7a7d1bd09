import { LogOut, MessageSquareText, Settings } from 'lucide-react'
import { useAuth } from '../../account/auth-provider'
import { useI18n } from '../../i18n/locale'
import { openFeedbackDialog } from '../../shell/feedback/feedback-dialog'
import { useTaskCenter } from '../../task-center/task-center-provider'
import { classNames } from '../../ui/kit/class-names'
import { Menu, MenuItem, MenuSeparator } from '../../ui/kit/menu'
import { avatarOf, enterpriseNameOf, userNameOf } from './account-names'
import './nav-rail.css'
import { NAV_ACCOUNT_ITEMS, NAV_GROUPS, type NavItem, routeIcon, routeTitleKey, type WorkbenchRoute } from './routes'

interface RailProps {
  route: WorkbenchRoute
  onNavigate: (route: WorkbenchRoute) => void
}

export function NavRail({ route, collapsed, onNavigate }: RailProps & { collapsed: boolean }) {
  const { t } = useI18n()
  return (
    <aside className="rail" data-collapsed={collapsed}>
      <BrandCard onOpenTeam={() => onNavigate('team')} />
      <nav className="rail__body scroll">
        {NAV_GROUPS.map(({ title, routes }) => (
          <section key={title ?? 'home'}>
            {title && <h2>{t(title)}</h2>}
            {routes.map((item) => (
              <RailItem key={item} item={item} active={item === route} onNavigate={onNavigate} />
            ))}
          </section>
        ))}
      </nav>
      <footer className="rail__foot">
        <SettingsMenu />
        <UserMenu onNavigate={onNavigate} />
      </footer>
    </aside>
  )
}

interface RailItemProps extends Pick<RailProps, 'onNavigate'> {
  item: NavItem
  active: boolean
}

function RailItem({ item, active, onNavigate }: RailItemProps) {
  const { t } = useI18n()
  const Icon = routeIcon(item)
  const label = t(routeTitleKey(item))
  return (
    <button
      type="button"
      className={classNames('rail__item', active && 'is-active')}
      aria-current={active ? 'page' : undefined}
      title={label}
      onClick={() => onNavigate(item)}
    >
      <Icon className="i i-18" />
      <span className="cut">{label}</span>
    </button>
  )
}

function BrandCard({ onOpenTeam }: { onOpenTeam: () => void }) {
  const { t } = useI18n()
  const name = enterpriseNameOf(useAuth()) ?? t('app.softwareName')
  return (
    <button type="button" className="rail__brand" title={name} onClick={onOpenTeam}>
      <b aria-hidden="true">{name.at(0)}</b>
      <span className="cut">{name}</span>
    </button>
  )
}

function SettingsMenu() {
  const { t } = useI18n()
  const title = t('nav.item.settings')
  const trigger = (
    <button type="button" className="ib" title={title} aria-label={title}>
      <Settings className="i i-18" />
    </button>
  )
  return (
    <Menu trigger={trigger} label={title} side="top">
      <MenuItem icon={<MessageSquareText className="i" />} onSelect={openFeedbackDialog}>
        {t('feedback.title')}
      </MenuItem>
    </Menu>
  )
}

function UserMenu({ onNavigate }: Pick<RailProps, 'onNavigate'>) {
  const { t } = useI18n()
  const auth = useAuth()
  const { openDrawer } = useTaskCenter()
  const title = t('workbench.myAccount')
  const name = userNameOf(auth) ?? t('workbench.untitledNickname')
  const image = avatarOf(auth)
  const trigger = (
    <button type="button" className="rail__user" title={title} aria-label={title}>
      {image ? <img src={image} alt="" /> : name.at(0)?.toUpperCase()}
    </button>
  )
  return (
    <Menu trigger={trigger} label={title} side="top" align="end">
      <p className="rail__user-name cut" title={name}>
        {name}
      </p>
      {NAV_ACCOUNT_ITEMS.map((item) => {
        const Icon = routeIcon(item)
        const open = item === 'tasks' ? openDrawer : () => onNavigate(item)
        return (
          <MenuItem key={item} icon={<Icon className="i" />} onSelect={open}>
            {t(routeTitleKey(item))}
          </MenuItem>
        )
      })}
      <MenuSeparator />
      <MenuItem icon={<LogOut className="i" />} onSelect={() => void auth.logout()}>
        {t('workbench.logout')}
      </MenuItem>
    </Menu>
  )
}
