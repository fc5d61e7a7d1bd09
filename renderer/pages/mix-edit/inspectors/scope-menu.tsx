import { ChevronDown } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import { Menu, MenuItem } from '../../../ui/kit/menu'
import './scope-menu.css'

export interface ScopeOption<Key extends string> {
  key: Key
  labelKey: I18nKey
}

export interface ScopeMenuProps<Key extends string> {
  testId: string
  options: readonly ScopeOption<Key>[]
  onPick: (key: Key) => void
}

/** Applies the value beside it to more than the selected clip. */
export function ScopeMenu<Key extends string>({ testId, options, onPick }: ScopeMenuProps<Key>) {
  const { t } = useI18n()
  return (
    <Menu
      align="end"
      data-testid={`${testId}-menu`}
      trigger={
        <button type="button" className="scope-menu" data-testid={`${testId}-toggle`}>
          {t('scope.all')}
          <ChevronDown className="i i-12" />
        </button>
      }
    >
      {options.map(({ key, labelKey }) => (
        <MenuItem key={key} data-testid={`${testId}-${key}`} onSelect={() => onPick(key)}>
          {t(labelKey)}
        </MenuItem>
      ))}
    </Menu>
  )
}
