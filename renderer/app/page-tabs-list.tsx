/*
 * Builds the title bar's tabs from the shell's open keys: home first, then the open tabs in their
 * stored order. A label joins the translated title of the page kind with a detail that tells tabs
 * of one kind apart.
 */
import { House } from 'lucide-react'
import type { Translate } from '../i18n/locale'
import { fromChinese } from '../i18n/translate'
import {
  hasPageTitle,
  isMixPreviewTab,
  isTabKey,
  MIX_PREVIEW_TAB_PREFIX,
  PAGE_TITLE_KEYS,
  pageKindOf,
} from '../shell/page-model'
import type { PageTab } from '../shell/title-bar/page-tabs'
import { HOME_TAB_KEY } from '../shell/title-bar/tab-drag'
import type { ShellState } from './navigation'

type Named = Pick<ShellState, 'tabs' | 'titles' | 'previews'>

/** The name that tells a tab from others of its kind. */
function detailOf(key: string, { titles, previews }: Named): string {
  if (isMixPreviewTab(key)) {
    const id = key.slice(MIX_PREVIEW_TAB_PREFIX.length)
    // A blank title falls back to the id after the prefix, so id 42 shows as 42. An id such as
    // tmp-3 is made up and shows nothing.
    const title = previews.find((tab) => tab.key === key)?.title.trim()
    return title || (id.startsWith('tmp-') ? '' : id)
  }
  return isTabKey(key) || key === 'mix-edit' ? (titles[key]?.trim() ?? '') : ''
}

export function openTabLabel(key: string, named: Named, t: Translate): string {
  const kind = pageKindOf(key)
  const title = hasPageTitle(kind) ? t(PAGE_TITLE_KEYS[kind]) : key
  // Empty parts drop out, so a tab without a detail has no dangling separator.
  return [title, fromChinese(detailOf(key, named))].filter(Boolean).join(' · ')
}

const HOME_ICON = <House className="i i-14" />

/** The home tab and everything that is open. */
export function buildPageTabs(activeKey: string | null, named: Named, t: Translate): PageTab[] {
  const home = { key: HOME_TAB_KEY, label: t('common.home'), closable: false, icon: HOME_ICON }
  const open = named.tabs.map((key) => ({ key, label: openTabLabel(key, named, t) }))
  // An activeKey of null marks no tab active.
  return [home, ...open].map((tab) => ({ ...tab, active: tab.key === activeKey }))
}
