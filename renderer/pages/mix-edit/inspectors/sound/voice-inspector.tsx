import { useI18n } from '../../../../i18n/locale'
import type { ClipSettingsPatch, SettingsScope } from '../../../../model/commands/video-settings'
import { speedOf } from '../../../../model/document/lookup'
import { localizedClipLabel } from '../../../../timeline/labels'
import type { EditorSession } from '../../session/editor-session'
import { ScopeMenu } from '../scope-menu'
import { CLIP_SCOPE_OPTIONS } from '../scopes'
import { useSelectedClips } from '../use-selected-clips'
import { SoundPanel } from './sound-panel'

export function VoiceInspector({ session }: { session: EditorSession }) {
  const { t } = useI18n()
  const { clip } = useSelectedClips(session)
  if (!clip) return null
  const current = { volume: clip.volume ?? 100, speed: speedOf(clip) }
  const change = (patch: ClipSettingsPatch, scope?: SettingsScope) => {
    session.playback.pauseAtPlayhead()
    session.orders.send('voiceSettingsRequest', { clipId: clip.id, patch, ...(scope && { scope }) })
  }
  const scopeOf = (setting: 'volume' | 'speed') => (
    <ScopeMenu
      testId={`mix-voice-${setting}`}
      options={CLIP_SCOPE_OPTIONS}
      onPick={(scope) => change({ [setting]: current[setting] }, scope)}
    />
  )
  return (
    <SoundPanel
      key={clip.id}
      testId="mix-voice"
      title={t('voicePanel.title')}
      clipName={localizedClipLabel(clip, t)}
      {...current}
      speedStep={0.05}
      onChange={change}
      volumeScope={scopeOf('volume')}
      speedScope={scopeOf('speed')}
    />
  )
}
