import { DEFAULT_BGM_VOLUME } from '../../../../../common/records/variant'
import { useI18n } from '../../../../i18n/locale'
import type { ClipSettingsPatch } from '../../../../model/commands/video-settings'
import { speedOf } from '../../../../model/document/lookup'
import type { EditorSession } from '../../session/editor-session'
import { ScopeMenu, type ScopeOption } from '../scope-menu'
import { useSelectedClips } from '../use-selected-clips'
import { SoundPanel } from './sound-panel'

const MUSIC_SCOPE_OPTIONS: readonly ScopeOption<'track' | 'all'>[] = [
  { key: 'track', labelKey: 'scope.track' },
  { key: 'all', labelKey: 'scope.allMusic' },
]

export function MusicInspector({ session }: { session: EditorSession }) {
  const { t } = useI18n()
  const { clip } = useSelectedClips(session)
  if (!clip) return null
  const volume = clip.volume ?? DEFAULT_BGM_VOLUME
  const change = (patch: ClipSettingsPatch, scope?: 'track' | 'all') => {
    session.playback.pauseAtPlayhead()
    session.orders.send('bgmSettingsRequest', { clipId: clip.id, patch, ...(scope && { scope }) })
  }
  return (
    <SoundPanel
      key={clip.id}
      testId="mix-music"
      title={t('musicPanel.title')}
      clipName={clip.name}
      volume={volume}
      speed={speedOf(clip)}
      speedStep={0.1}
      onChange={change}
      volumeScope={
        <ScopeMenu testId="mix-music" options={MUSIC_SCOPE_OPTIONS} onPick={(scope) => change({ volume }, scope)} />
      }
      speedScope={<span className="clip-panel__no-scope" />}
    >
      <p className="clip-panel__note">{t('musicPanel.note')}</p>
    </SoundPanel>
  )
}
