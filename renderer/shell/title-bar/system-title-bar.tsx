import { useEffect } from 'react'
import { TITLE_BAR_HEIGHT } from '../../../common/window-look'
import { useI18n } from '../../i18n/locale'
import { hasPageTitle, PAGE_TITLE_KEYS, type PageKey } from '../page-model'
import { setTitleBarTheme } from './caption-overlay'
import { EditorPageNav } from './editor-page-nav'
import { useActiveTitleBarHandlers } from './handlers'
import type { PageTabsProps } from './page-tabs'

export interface SystemTitleBarProps extends Omit<PageTabsProps, 'ariaLabel'> {
  page: PageKey
  onHome: () => void
}

export function SystemTitleBar({ page, ...nav }: SystemTitleBarProps) {
  const { t } = useI18n()
  const { title, trailing } = useActiveTitleBarHandlers()
  useEffect(() => {
    if (page === 'mix-edit') setTitleBarTheme('dark', TITLE_BAR_HEIGHT)
    else setTitleBarTheme('light')
  }, [page])
  return (
    <div className="system-titlebar" data-testid="system-titlebar">
      <EditorPageNav
        {...nav}
        title={title || (hasPageTitle(page) ? t(PAGE_TITLE_KEYS[page]) : undefined)}
        trailing={trailing}
      />
    </div>
  )
}
