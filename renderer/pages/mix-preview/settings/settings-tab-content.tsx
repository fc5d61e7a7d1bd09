/*
 * Chooses the component for the open tab and hands it the settings and their editor. Of the tabs,
 * just the background one also gets `setTab`, since its modes lead from one tab to another.
 */
import type { SettingsTab } from './settings-nav'
import type { RulesProps } from './settings-rows'
import { BackgroundTab } from './tabs/background-tab'
import { EffectTab } from './tabs/effect-tab'
import { MainTab } from './tabs/main-tab'
import { MusicTab } from './tabs/music-tab'
import { RestoreTab } from './tabs/restore-tab'
import { SubtitleTab } from './tabs/subtitle-tab'
import { VoiceTab } from './tabs/voice-tab'

export interface SettingsTabContentProps extends RulesProps {
  tab: SettingsTab
  setTab: (tab: SettingsTab) => void
}

export function SettingsTabContent({ tab, setTab, ...rules }: SettingsTabContentProps) {
  // Covers each member of `SettingsTab` and has no default, so a newly added tab needs a case here
  // or its content stays empty.
  switch (tab) {
    case 'main':
      return <MainTab {...rules} />
    case 'restore':
      return <RestoreTab {...rules} />
    case 'music':
      return <MusicTab {...rules} />
    case 'subtitle':
      return <SubtitleTab {...rules} />
    case 'voice':
      return <VoiceTab {...rules} />
    // Both return the same component, so React keeps its instance, and with it the focus, when one
    // follows the other.
    case 'bg':
    case 'bg-solid':
      return <BackgroundTab {...rules} solid={tab === 'bg-solid'} setTab={setTab} />
    case 'effect':
      return <EffectTab {...rules} />
  }
}
