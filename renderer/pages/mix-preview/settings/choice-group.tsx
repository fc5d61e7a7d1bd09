import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import { classNames } from '../../../ui/kit/class-names'
import type { ChoiceList } from './mix-rules'
import { type RulesProps, SelectAllRow } from './settings-rows'
import { SettingsTile } from './settings-tile'

export interface ChoiceGroupProps extends RulesProps {
  list: ChoiceList
  choices: readonly string[]
  /** Repeated in order. */
  faces: readonly string[]
  /** Takes the position as `index`. */
  labelKey: I18nKey
  testIdPrefix: string
  selectAll: { text: string; label?: string; wide?: boolean }
  /** Five small tiles in a line in place of three. */
  dense?: boolean
  /** Only one at a time, or all. */
  single?: boolean
}

/** A catalogue as tiles, and the row that takes all of it. */
export function ChoiceGroup({ settings, editor, list, choices, faces, labelKey, ...look }: ChoiceGroupProps) {
  const { t } = useI18n()
  const chosen = settings[list]
  const pickOnly = (id: string) =>
    editor.updateSettings((latest) => ({ ...latest, [list]: latest[list].includes(id) ? [] : [id] }))
  return (
    <>
      <SelectAllRow {...look.selectAll} {...selectAllOf({ settings, editor }, list, choices)} count={chosen.length} />
      <div className={classNames('mix-settings-tiles', look.dense && 'mix-settings-tiles--dense')}>
        {choices.map((id, position) => (
          <SettingsTile
            key={id}
            label={t(labelKey, { index: position + 1 })}
            selected={chosen.includes(id)}
            color={faces[position % faces.length]}
            testId={look.testIdPrefix + id}
            onClick={() => (look.single ? pickOnly(id) : editor.toggleListItem(list, id))}
          />
        ))}
      </div>
    </>
  )
}

/** What a "select all" row shows and does for a list. */
export function selectAllOf({ settings, editor }: RulesProps, list: ChoiceList, choices: readonly string[]) {
  const checked = settings[list].length === choices.length
  const onToggle = () => editor.updateSettings((latest) => ({ ...latest, [list]: checked ? [] : [...choices] }))
  return { checked, onToggle }
}
