import type { ReactNode } from 'react'
import { useI18n } from '../../i18n/locale'
import { PageTabs, type PageTabsProps } from './page-tabs'
import './title-bar.css'
import { TopbarBrand } from './topbar-brand'

export interface EditorPageNavProps extends Omit<PageTabsProps, 'tabs' | 'ariaLabel'> {
  /** Names the tabs for assistive technology; it is not drawn. */
  title?: string
  onHome?: () => void
  tabs?: PageTabsProps['tabs']
  trailing?: ReactNode
}

/** The bar across the top of the window: brand, tabs and what the page adds. The rest of it moves the window. */
export function EditorPageNav({ title, onHome, tabs = [], trailing, ...tabActions }: EditorPageNavProps) {
  const { t } = useI18n()
  return (
    <header className="titlebar" data-testid="editor-page-nav">
      <div className="titlebar__drag" />
      <TopbarBrand onHome={onHome} />
      <PageTabs tabs={tabs} {...tabActions} ariaLabel={title || t('common.pageTabs')} />
      <div className="titlebar__tail">{trailing}</div>
    </header>
  )
}
