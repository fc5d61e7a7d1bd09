import type { TextStyle } from '../../../../../common/records/mix-project'
import { resolveTextStyle } from '../../../../../common/text/style'
import { useI18n } from '../../../../i18n/locale'
import { Checkbox } from '../../../../ui/kit/choices'
import { AnimatedTabPanels } from '../../../../ui/media/animated-tab-panels'
import { TEXT_SUB_TABS, type TextSubTab } from '../inspector-tabs'
import { ValueOwner } from '../use-live-value'
import { BackgroundSection, ShadowSection, StrokeSection } from './effect-sections'
import { PlaceSection } from './place-section'
import type { StyleSectionProps } from './style-controls'
import { TextBox } from './text-box'
import { TypeSection } from './type-section'
import './text-settings-panel.css'

export interface TextSettingsPanelProps {
  initialText?: string
  /** Id of the clip. */
  textKey?: string
  initialStyle?: Partial<TextStyle>
  textSubTab?: TextSubTab
  applyToAllText?: boolean
  onApplyToAllTextChange?: (applies: boolean) => void
  /** Both name the clip of the text: by then another one may be selected. */
  onTextChange?: (text: string, clipId?: string) => void
  onTextBlur?: (text: string, clipId?: string) => void
  onStyleChange?: (patch: Partial<TextStyle>) => void
}

/** What a text says and how it looks. */
export function TextSettingsPanel({
  initialText = '',
  textKey,
  initialStyle,
  textSubTab = 'basic',
  applyToAllText = true,
  onApplyToAllTextChange,
  onTextChange,
  onTextBlur,
  onStyleChange,
}: TextSettingsPanelProps) {
  const { t } = useI18n()
  const section: StyleSectionProps = {
    style: resolveTextStyle(initialStyle),
    onChange: (patch) => onStyleChange?.(patch),
  }
  const announce = (kind: string) => (
    <p className="mix-inspector__message">{t('textSettings.comingSoonStyles', { kind })}</p>
  )
  const panes = {
    basic: () => (
      <div className="text-panel scroll">
        <div className="insp-sec">
          <TextBox
            key={textKey}
            text={initialText}
            onChange={(text) => onTextChange?.(text, textKey)}
            onLeave={(text) => onTextBlur?.(text, textKey)}
          />
          <span data-testid="mix-text-apply-all">
            <Checkbox
              checked={applyToAllText}
              data-testid="mix-text-apply-all-input"
              onCheckedChange={(applies) => onApplyToAllTextChange?.(applies)}
            >
              {t('textSettings.applyAll')}
            </Checkbox>
          </span>
        </div>
        <ValueOwner value={textKey}>
          <TypeSection {...section} />
          <PlaceSection {...section} />
          <StrokeSection {...section} />
          <ShadowSection {...section} />
          <BackgroundSection {...section} />
        </ValueOwner>
      </div>
    ),
    bubble: () => announce(t('textSettings.bubble')),
    artText: () => announce(t('textSettings.decor')),
  }
  return (
    <AnimatedTabPanels
      variant="mix-insp"
      className="text-panel__tabs"
      tabs={TEXT_SUB_TABS}
      active={textSubTab}
      data-testid="text-settings-panel"
    >
      {(tab) => panes[tab]()}
    </AnimatedTabPanels>
  )
}
