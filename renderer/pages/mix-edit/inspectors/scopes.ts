import type { SettingsScope } from '../../../model/commands/video-settings'
import type { SpeedFitScope } from '../speed-fit/speed-fit-targets'
import type { ScopeOption } from './scope-menu'

/** More than the selected clips. */
export type WideScope = Exclude<SettingsScope, 'clip'>

/** For the settings of video and voice. */
export const CLIP_SCOPE_OPTIONS: readonly ScopeOption<WideScope>[] = [
  { key: 'all', labelKey: 'scope.all' },
  { key: 'track', labelKey: 'scope.track' },
  { key: 'storyboard', labelKey: 'scope.storyboard' },
]

export const ONE_CLICK_SPEED_SCOPES: readonly ScopeOption<SpeedFitScope>[] = [
  { key: 'video', labelKey: 'scope.video' },
  { key: 'storyboard', labelKey: 'scope.storyboard' },
  { key: 'track', labelKey: 'scope.track' },
  { key: 'all', labelKey: 'scope.all' },
]
