/*
 * Draws the navigation from `SETTINGS_NAV` as one labelled section per group. It keeps no state:
 * the open tab comes in as `tab`, a click reports the wanted one through `onOpen`, and the
 * caller's next render moves the mark. Entries are numbered by position, beginning with 1 in each
 * group.
 */
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import { type NavEntry, SETTINGS_NAV, type SettingsTab } from './settings-nav'
import './settings-navigation.css'

export interface SettingsNavigationProps {
  tab: SettingsTab
  onOpen: (tab: SettingsTab) => void
}

export function SettingsNavigation({ tab, onOpen }: SettingsNavigationProps) {
  const { t } = useI18n()
  return (
    <nav className="mix-settings-nav scroll" aria-label={t('mixSettings.header.title')}>
      {SETTINGS_NAV.map(({ captionKey, entries }) => (
        <section key={captionKey} aria-label={t(captionKey)}>
          <h4>{t(captionKey)}</h4>
          {entries.map((entry, position) => (
            <NavButton key={entry.labelKey} number={position + 1} entry={entry} tab={tab} onOpen={onOpen} />
          ))}
        </section>
      ))}
    </nav>
  )
}

function NavButton({ number, entry, tab, onOpen }: SettingsNavigationProps & { number: number; entry: NavEntry }) {
  const { t } = useI18n()
  const label = t(entry.labelKey)
  // The number is hidden from assistive technology, and the button's `aria-label` gives its name
  // without it.
  const content = (
    <>
      <i aria-hidden="true">{number}</i>
      <span className="cut">{label}</span>
    </>
  )
  // Returning here also narrows the type: below this branch the entry is known to have a `tab`.
  if ('disabled' in entry)
    return (
      <button type="button" disabled aria-disabled="true" aria-label={label} title={t('mixSettings.nav.soon')}>
        {content}
      </button>
    )
  // False for every entry while `bg-solid` is open, since none has that tab; the navigation then
  // marks nothing as current.
  const isCurrent = entry.tab === tab
  return (
    <button
      type="button"
      className={classNames(isCurrent && 'is-active')}
      aria-current={isCurrent ? 'page' : undefined}
      aria-label={label}
      title={label}
      data-testid={`settings-nav-${entry.tab}`}
      onClick={() => onOpen(entry.tab)}
    >
      {content}
      <span hidden data-testid={`panel-tab-${entry.tab}`} />
    </button>
  )
}
