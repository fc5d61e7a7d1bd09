/*
 * Describes the navigation as data: captioned groups with their entries, both in the order shown.
 * An entry either names the tab it opens or is marked as disabled.
 */
import type { I18nKey } from '../../../i18n/translate'

/** `bg-solid` has no entry of its own: the background modes lead to it and back. */
export type SettingsTab = 'main' | 'restore' | 'music' | 'subtitle' | 'voice' | 'bg' | 'bg-solid' | 'effect'

/**
 * The navigation tells the two kinds apart by whether `disabled` is present, not by its value, so
 * an entry that opens a tab has to leave it out.
 */
export type NavEntry = { labelKey: I18nKey; tab: SettingsTab } | { labelKey: I18nKey; disabled: true }

export interface NavGroup {
  captionKey: I18nKey
  entries: readonly NavEntry[]
}

/**
 * Captions and labels also serve as React keys, so a caption must not occur twice, nor a label
 * within its group. Moving an entry changes its printed number.
 */
export const SETTINGS_NAV: readonly NavGroup[] = [
  {
    captionKey: 'mixSettings.group.basic',
    entries: [
      { labelKey: 'mixSettings.nav.main', tab: 'main' },
      { labelKey: 'mixSettings.nav.restore', tab: 'restore' },
      { labelKey: 'mixSettings.nav.music', tab: 'music' },
      { labelKey: 'mixSettings.nav.subtitle', tab: 'subtitle' },
    ],
  },
  {
    captionKey: 'mixSettings.group.random',
    entries: [
      { labelKey: 'mixSettings.nav.emphasis', disabled: true },
      { labelKey: 'mixSettings.nav.textGroup', disabled: true },
      { labelKey: 'mixSettings.nav.voice', tab: 'voice' },
      { labelKey: 'mixSettings.nav.bg', tab: 'bg' },
      { labelKey: 'mixSettings.nav.effect', tab: 'effect' },
    ],
  },
  {
    captionKey: 'mixSettings.group.advanced',
    entries: [{ labelKey: 'mixSettings.nav.keyword', disabled: true }],
  },
]
