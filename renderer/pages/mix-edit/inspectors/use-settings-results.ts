import { useMemo } from 'react'
import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import type { SettingsScope } from '../../../model/commands/video-settings'
import type { TimelineResultCallbacks } from '../../../timeline/timeline-contract'
import { useToast } from '../../../ui/toast/toast'

/** What the user reads when a value was applied to a scope; `all` names the kind of clip. */
export const appliedText = (scope: SettingsScope, all: I18nKey): I18nKey => {
  if (scope === 'track') return 'mixEdit.apply.track'
  return scope === 'storyboard' ? 'mixEdit.apply.storyboard' : all
}

/** The timeline's answers to settings that were applied to more than the selected clip. */
export function useSettingsResults(): Required<
  Pick<TimelineResultCallbacks, 'onVideoSettingsResult' | 'onBgmSettingsResult' | 'onVoiceSettingsResult'>
> {
  const { t } = useI18n()
  const { toast } = useToast()
  return useMemo(() => {
    const answer = (all: I18nKey, same: I18nKey) => (scope: SettingsScope, changed: boolean) =>
      toast(t(changed ? appliedText(scope, all) : same))
    return {
      onVideoSettingsResult: answer('mixEdit.apply.allVideo', 'mixEdit.apply.sameSettings'),
      onBgmSettingsResult: answer('mixEdit.apply.allBgm', 'mixEdit.apply.sameVolume'),
      onVoiceSettingsResult: answer('mixEdit.apply.allVoice', 'mixEdit.apply.sameSettings'),
    }
  }, [t, toast])
}
