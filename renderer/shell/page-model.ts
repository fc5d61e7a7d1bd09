import type { I18nKey } from '../i18n/translate'

export const PAGE_DESIGN_SIZES = {
  login: { width: 1440, height: 900 },
  home: { width: 1440, height: 1053 },
  'ai-editor': { width: 1440, height: 950 },
  'easy-mix': { width: 1440, height: 1053 },
  'pro-mix': { width: 1440, height: 1053 },
  'easy-mix-preview': { width: 1440, height: 1053 },
  'mix-edit': { width: 1600, height: 1000 },
  'mix-preview': { width: 1440, height: 900 },
} as const

export type PageKey = keyof typeof PAGE_DESIGN_SIZES

/** The pages that get a tab of their own. */
export const PAGE_TITLE_KEYS = {
  'ai-editor': 'pageTitle.aiEditor',
  'easy-mix': 'pageTitle.batchMix',
  'pro-mix': 'pageTitle.scriptEdit',
  'easy-mix-preview': 'pageTitle.batchPreview',
  'mix-edit': 'pageTitle.mixEdit',
  'mix-preview': 'pageTitle.mixPreview',
} as const satisfies Partial<Record<PageKey, I18nKey>>

export type TabbedPageKey = keyof typeof PAGE_TITLE_KEYS

/** Tabbed pages that stay mounted while hidden. */
export const KEEP_ALIVE_KINDS = ['easy-mix', 'pro-mix', 'mix-edit'] as const satisfies TabbedPageKey[]

export const MIX_PREVIEW_TAB_PREFIX = 'mix-preview:'
export const PRO_MIX_TAB_PREFIX = 'pro-mix:'
export const EASY_MIX_TAB_PREFIX = 'easy-mix:'
export const MIX_EDIT_TAB_PREFIX = 'mix-edit:'

/** The prefix of an opened tab and its id: a project's for previews, a remix task's for the others. */
export type TabKey = `${'mix-preview' | 'pro-mix' | 'easy-mix' | 'mix-edit'}:${string}`

export const isMixPreviewTab = (key: string): key is TabKey => key.startsWith(MIX_PREVIEW_TAB_PREFIX)
export const isProMixTab = (key: string): key is TabKey => key.startsWith(PRO_MIX_TAB_PREFIX)
export const isEasyMixTab = (key: string): key is TabKey => key.startsWith(EASY_MIX_TAB_PREFIX)
export const isMixEditTab = (key: string): key is TabKey => key.startsWith(MIX_EDIT_TAB_PREFIX)
export const isTabKey = (key: string): key is TabKey =>
  isMixPreviewTab(key) || isProMixTab(key) || isEasyMixTab(key) || isMixEditTab(key)

export const proMixTabKey = (taskId: number): TabKey => `${PRO_MIX_TAB_PREFIX}${taskId}`
export const easyMixTabKey = (taskId: number): TabKey => `${EASY_MIX_TAB_PREFIX}${taskId}`
export const mixEditTabKey = (taskId: number): TabKey => `${MIX_EDIT_TAB_PREFIX}${taskId}`

function taskIdAfter(prefix: string, key: string): number {
  const id = key.startsWith(prefix) ? Number(key.slice(prefix.length)) : 0
  return Number.isFinite(id) && id > 0 ? Math.floor(id) : 0
}

/** 0 stands for no task. */
export const taskIdOfProMixTab = (key: string) => taskIdAfter(PRO_MIX_TAB_PREFIX, key)
export const taskIdOfEasyMixTab = (key: string) => taskIdAfter(EASY_MIX_TAB_PREFIX, key)
export const taskIdOfMixEditTab = (key: string) => taskIdAfter(MIX_EDIT_TAB_PREFIX, key)

export function normalizePageKey(key: string): PageKey {
  if (key === 'voiceover-script') return 'easy-mix'
  return Object.hasOwn(PAGE_DESIGN_SIZES, key) ? (key as PageKey) : 'home'
}

export const pageKindOf = (key: string): PageKey =>
  isTabKey(key) ? (key.slice(0, key.indexOf(':')) as PageKey) : normalizePageKey(key)

export const hasPageTitle = (kind: string): kind is TabbedPageKey => Object.hasOwn(PAGE_TITLE_KEYS, kind)

/** The page that the address asks for. A packaged start asks for none. */
export function readStartLocation(): 'login' | 'ai-editor' | undefined {
  const [page] = window.location.hash.slice(1).split('?')
  return page === 'login' || page === 'ai-editor' ? page : undefined
}

/** Before the task's id: what the script assistant keeps of a page until its tab closes. */
export const SCRIPT_CHAT_STORAGE_PREFIX = 'lumivast:script-ai-chat:'
