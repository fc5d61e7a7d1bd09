/*
 * Frames the editing of the rules as a modal dialog: a head, the navigation, the open tab and a
 * foot with cancel and confirm. `useRulesDraft` yields the current draft and an editor, and both
 * go down to the tab, which reads from the one and writes through the other. The open tab is plain
 * local state that the navigation and the background tab can change. The caller hears of edits at
 * confirm and not before.
 */
import { List, X } from 'lucide-react'
import { useId, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { copyMixSettings, type MixRulesSettings } from './mix-rules'
import type { SettingsTab } from './settings-nav'
import { SettingsNavigation } from './settings-navigation'
import { SettingsTabContent } from './settings-tab-content'
import { useRulesDraft } from './use-rules-draft'
import './mix-settings-panel.css'

export interface MixSettingsPanelProps {
  value: MixRulesSettings
  /**
   * Gets a copy of the draft, so changing it later doesn't reach a panel that is still mounted.
   */
  onConfirm: (settings: MixRulesSettings) => void
  onCancel: () => void
}

/** Edits a copy of the rules, handed back on confirm and dropped on cancel. */
export function MixSettingsPanel({ value, onConfirm, onCancel }: MixSettingsPanelProps) {
  const { t } = useI18n()
  const [tab, setTab] = useState<SettingsTab>('main')
  // Held here, above the keyed container of the tab, so that changing tabs remounts the tab's
  // content without losing edits made on another one.
  const [settings, editor] = useRulesDraft(value)
  // Links the dialog to its heading by an id that differs for each mounted panel.
  const titleId = useId()
  return (
    <section
      className="mix-settings"
      role="dialog"
      aria-modal="true"
      aria-labelledby={titleId}
      data-testid="mix-preview-panel"
      data-panel-tab={tab}
    >
      <header className="mix-settings__head">
        <span className="mix-settings__mark">
          <List className="i i-18" aria-hidden="true" />
        </span>
        <div>
          <h3 id={titleId}>{t('mixSettings.header.title')}</h3>
          <p>{t('mixSettings.header.desc')}</p>
        </div>
        <button type="button" className="ui-modal__close" aria-label={t('mixSettings.header.close')} onClick={onCancel}>
          <X className="i i-18" aria-hidden="true" />
        </button>
      </header>
      <SettingsNavigation tab={tab} onOpen={setTab} />
      {/* Each tab begins at its top; the two of the backgrounds are one, or the pressed mode would lose the focus. */}
      <div key={tab === 'bg-solid' ? 'bg' : tab} className="mix-settings__main scroll">
        <SettingsTabContent tab={tab} setTab={setTab} settings={settings} editor={editor} />
      </div>
      <footer className="mix-settings__foot">
        <Button
          variant="secondary"
          aria-label={t('mixSettings.footer.cancel')}
          data-testid="settings-cancel"
          onClick={onCancel}
        >
          {t('mixSettings.action.cancel')}
        </Button>
        <Button
          aria-label={t('mixSettings.footer.confirm')}
          data-testid="settings-confirm"
          onClick={() => onConfirm(copyMixSettings(settings))}
        >
          {t('mixSettings.action.confirm')}
        </Button>
      </footer>
    </section>
  )
}
