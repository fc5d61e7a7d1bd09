import type { I18nKey } from '../../../i18n/translate'

export type InspectorTab = 'subtitle' | 'text' | 'read' | 'animation' | 'tracking' | 'digitalHuman'
export type TextSubTab = 'basic' | 'bubble' | 'artText'

export const INSPECTOR_TABS: readonly { value: InspectorTab; labelKey: I18nKey; badge?: string }[] = [
  { value: 'subtitle', labelKey: 'inspector.tab.subtitle' },
  { value: 'text', labelKey: 'inspector.tab.text' },
  { value: 'read', labelKey: 'inspector.tab.read' },
  { value: 'animation', labelKey: 'inspector.tab.animation' },
  { value: 'tracking', labelKey: 'inspector.tab.tracking' },
  { value: 'digitalHuman', labelKey: 'inspector.tab.digitalHuman', badge: '◆' },
]

export const TEXT_SUB_TABS: readonly { value: TextSubTab; labelKey: I18nKey }[] = [
  { value: 'basic', labelKey: 'inspector.subTab.basic' },
  { value: 'bubble', labelKey: 'inspector.subTab.bubble' },
  { value: 'artText', labelKey: 'inspector.subTab.artText' },
]
