import { ChevronDown } from 'lucide-react'
import { useI18n } from '../../i18n/locale'
import { LOCALE_LABELS, SUPPORTED_LOCALES } from '../../i18n/translate'
import { Menu, MenuItem } from '../../ui/kit/menu'

export function LanguageSwitcher() {
  const { locale, setLocale, t } = useI18n()
  const title = t('language.title')
  const trigger = (
    <button type="button" className="language-switcher" title={title} aria-label={title}>
      {LOCALE_LABELS[locale]}
      <ChevronDown className="i i-12" />
    </button>
  )
  return (
    <Menu trigger={trigger} label={title} align="end">
      {SUPPORTED_LOCALES.map((choice) => (
        <MenuItem key={choice} selected={choice === locale} onSelect={() => setLocale(choice)}>
          {LOCALE_LABELS[choice]}
        </MenuItem>
      ))}
    </Menu>
  )
}
