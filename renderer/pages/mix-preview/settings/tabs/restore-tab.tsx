import { useI18n } from '../../../../i18n/locale'
import { RESTORE_CHECKS } from '../rule-options'
import { EnableRow, type RulesProps, SelectAllRow, SettingsCheckRow } from '../settings-rows'
import { SettingsSection } from '../settings-section'

export function RestoreTab(rules: RulesProps) {
  const { t } = useI18n()
  const { settings, editor } = rules
  const title = t('mixSettings.section.restore')
  const count = RESTORE_CHECKS.filter(({ key }) => settings.checks[key]).length
  const isAll = count === RESTORE_CHECKS.length
  const toggleAll = () => {
    const all = Object.fromEntries(RESTORE_CHECKS.map(({ key }) => [key, !isAll]))
    editor.updateSettings((latest) => ({ ...latest, checks: { ...latest.checks, ...all } }))
  }
  return (
    <SettingsSection title={title} description={t('mixSettings.section.restoreDesc')}>
      <EnableRow {...rules} switchKey="restoreEnabled" text={t('mixSettings.toggle.restore')} label={title} />
      <SelectAllRow wide checked={isAll} text={t('mixSettings.selectAll.restore')} count={count} onToggle={toggleAll} />
      <div className="mix-settings-section__pair">
        {RESTORE_CHECKS.map((option) => (
          <SettingsCheckRow key={option.id} {...rules} option={option} />
        ))}
      </div>
    </SettingsSection>
  )
}
