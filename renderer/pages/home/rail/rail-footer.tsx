import { Globe, LogOut, MessageSquareText } from 'lucide-react'
import { useAuth } from '../../../account/auth-provider'
import { useI18n } from '../../../i18n/locale'
import { openFeedbackDialog } from '../../../shell/feedback/feedback-dialog'
import { OFFICIAL_SITE_URL } from '../../../shell/site-settings'
import { useTaskCenter } from '../../../task-center/task-center-provider'
import { IconButton } from '../../../ui/kit/button'
import { avatarOf, userNameOf } from '../account-names'
import { MenuEntry } from '../menu/menu-entries'
import { NAV_ACCOUNT_ITEMS, routeIcon, routeTitleKey, type WorkbenchRoute } from '../routes'
import { NavFlyoutMenu } from './flyout-menu'
import { UserAvatar } from './user-avatar'

export function SettingsMenu() {
  const { t } = useI18n()
  const Icon = routeIcon('settings')
  return (
    <NavFlyoutMenu title={t('nav.item.settings')} icon={<Icon className="i i-18" />}>
      <MenuEntry icon={<MessageSquareText className="i" />} onSelect={openFeedbackDialog}>
        {t('feedback.title')}
      </MenuEntry>
    </NavFlyoutMenu>
  )
}

export function OfficialSiteButton() {
  const { t } = useI18n()
  const label = t('officialSite.title')
  if (!OFFICIAL_SITE_URL) return null
  return (
    <IconButton label={label} onClick={() => window.open(OFFICIAL_SITE_URL, '_blank', 'noopener,noreferrer')}>
      <Globe className="i i-18" />
    </IconButton>
  )
}

export function UserMenu({ onNavigate }: { onNavigate: (route: WorkbenchRoute) => void }) {
  const { t } = useI18n()
  const auth = useAuth()
  const { openDrawer } = useTaskCenter()
  const name = userNameOf(auth) ?? t('workbench.untitledNickname')
  const avatar = <UserAvatar name={name} image={avatarOf(auth)} />
  const header = (
    <p className="rail__user">
      {avatar}
      <span className="cut" title={name}>
        {name}
      </span>
    </p>
  )
  return (
    <NavFlyoutMenu title={t('workbench.myAccount')} icon={avatar} header={header}>
      {NAV_ACCOUNT_ITEMS.map((item) => {
        const Icon = routeIcon(item)
        const open = item === 'tasks' ? openDrawer : () => onNavigate(item)
        return (
          <MenuEntry key={item} icon={<Icon className="i" />} onSelect={open}>
            {t(routeTitleKey(item))}
          </MenuEntry>
        )
      })}
      <hr />
      <MenuEntry icon={<LogOut className="i" />} onSelect={() => void auth.logout()}>
        {t('workbench.logout')}
      </MenuEntry>
    </NavFlyoutMenu>
  )
}
