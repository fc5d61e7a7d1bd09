import { useMemo, useState } from 'react'
import { type ChoiceList, copyMixSettings, type MixRulesSettings, type SwitchKey } from './mix-rules'

export interface RulesEditor {
  /** The change builds on the latest rules and never alters them in place. */
  updateSettings(change: (latest: MixRulesSettings) => MixRulesSettings): void
  setSwitch(key: SwitchKey, on: boolean): void
  /** Takes the id out of the list, or adds it at the end. */
  toggleListItem(list: ChoiceList, id: string): void
}

/** The rules as the user is changing them; `value` only counts at the start. */
export function useRulesDraft(value: MixRulesSettings): [MixRulesSettings, RulesEditor] {
  const [draft, updateSettings] = useState(() => copyMixSettings(value))
  const editor = useMemo<RulesEditor>(
    () => ({
      updateSettings,
      setSwitch: (key, on) => updateSettings((latest) => ({ ...latest, switches: { ...latest.switches, [key]: on } })),
      toggleListItem: (list, id) =>
        updateSettings((latest) => ({
          ...latest,
          [list]: latest[list].includes(id) ? latest[list].filter((other) => other !== id) : [...latest[list], id],
        })),
    }),
    [],
  )
  return [draft, editor]
}
