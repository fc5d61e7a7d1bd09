/*
 * Builds the table of shortcuts once, when the module loads. Rows come from the timeline's own
 * actions, filtered by group, so an action added there appears here without a change.
 */
import type { I18nKey } from '../../../i18n/translate'
import { TIMELINE_ACTIONS } from '../../../timeline/actions'

interface ShortcutItem {
  id: string
  labelKey: I18nKey
  /** The keys as they stand on their caps, with blanks between them. */
  keys: string
  /** Who answers the keys. */
  scope: 'timeline' | 'page'
}

export interface ShortcutGroup {
  titleKey: I18nKey
  items: readonly ShortcutItem[]
}

const actionsOf = (group: 'edit' | 'timeline'): ShortcutItem[] =>
  TIMELINE_ACTIONS.filter((action) => action.group === group).map(({ id, text, keys }) => ({
    id,
    labelKey: text,
    keys,
    scope: 'timeline',
  }))

/**
 * Added by hand because the page, not the timeline's action list, answers these keys.
 */
const SAVE: ShortcutItem = { id: 'save-project', labelKey: 'mixShortcut.saveProject', keys: 'Ctrl S', scope: 'page' }

export const MIX_SHORTCUT_GROUPS: readonly ShortcutGroup[] = [
  { titleKey: 'mixShortcut.group.edit', items: actionsOf('edit') },
  { titleKey: 'mixShortcut.group.timeline', items: [...actionsOf('timeline'), SAVE] },
]
