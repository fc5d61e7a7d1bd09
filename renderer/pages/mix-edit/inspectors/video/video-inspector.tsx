/*
 * Connects the selected video clips to the settings panel. The values on screen are those of one
 * clip, while edits go to the whole selection or to the scope picked. The handlers change nothing
 * themselves: they work out the target clips and send an order, and the new values come back
 * through the session's project. Speed, placement and colour edits pause playback before their
 * order goes out; a change of volume alone does not.
 */
import type { MixClip, MixProject, VideoAdjust, VideoTransform } from '../../../../../common/records/mix-project'
import {
  normalizeCompositeVideoTransform,
  normalizeVideoAdjust,
  normalizeVideoTransform,
  type VideoAdjustKey,
} from '../../../../../common/video-look'
import { useI18n } from '../../../../i18n/locale'
import type { ClipSettingsPatch, SettingsScope } from '../../../../model/commands/video-settings'
import { speedOf } from '../../../../model/document/lookup'
import { isCompositeVideoTrack } from '../../../../model/document/track-rules'
import { localizedClipLabel } from '../../../../timeline/labels'
import { useToast } from '../../../../ui/toast/toast'
import type { EditorSession } from '../../session/editor-session'
import { targetsOf } from '../../session/preview-edits'
import { type SpeedFitScope, speedFitTargets } from '../../speed-fit/speed-fit-targets'
import { useSelectedClips } from '../use-selected-clips'
import { appliedText } from '../use-settings-results'
import { VideoSettingsPanel } from './video-settings-panel'
import '../clip-panel.css'

const idsOf = (clips: readonly MixClip[]): string[] => clips.map(({ id }) => id)

/** The clips that are seen in the slots or on the tracks of the chosen ones, or all of them. */
const clipIdsInScope = (project: MixProject, chosen: readonly MixClip[], scope: SettingsScope): string[] =>
  scope === 'clip' ? idsOf(chosen) : speedFitTargets(project, { clips: chosen }, scope)

interface VideoInspectorProps {
  session: EditorSession
  onOneClickSpeed: (scope: SpeedFitScope) => void
}

export function VideoInspector({ session, onOneClickSpeed }: VideoInspectorProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const { orders, playback } = session
  const { project, clip, track, clips } = useSelectedClips(session)
  // Stands after the hooks, since React needs the same hooks to run with and without a selection.
  if (!project || !clip) return null
  // `clips` is empty for a single selection, so the shown clip then makes a list of one.
  const chosen = clips.length > 0 ? clips : [clip]

  const changeSettings = (patch: ClipSettingsPatch, scope: SettingsScope) => {
    if (patch.speed !== undefined) playback.pauseAtPlayhead()
    // For one clip the timeline finds the scope itself.
    const clipIds = clips.length > 0 && scope !== 'all' ? clipIdsInScope(project, clips, scope) : []
    // An empty list is left out, so a single clip, or scope 'all', is sent with the clip's own id
    // and the scope alone.
    orders.send('videoSettingsRequest', { clipId: clip.id, patch, scope, ...(clipIds.length > 0 && { clipIds }) })
  }
  const changeTransform = (patch: Partial<VideoTransform>, scope: SettingsScope) => {
    const found = clipIdsInScope(project, chosen, scope)
    // If the track yields no clips, the chosen ones are changed instead.
    const targets = targetsOf(found.length === 0 && scope === 'track' ? idsOf(chosen) : found)
    if (targets) {
      playback.pauseAtPlayhead()
      orders.send('videoTransformRequest', { ...targets, patch })
    }
    if (scope !== 'clip') toast(t(appliedText(scope, 'mixEdit.apply.allVideo')))
  }
  // Takes no scope and goes to all chosen clips. A reset comes with an empty patch and the keys;
  // for a plain edit `resetKeys` is absent from the order.
  const changeAdjust = (patch: Partial<VideoAdjust>, resetKeys?: readonly VideoAdjustKey[]) => {
    const targets = targetsOf(idsOf(chosen))
    if (!targets) return
    playback.pauseAtPlayhead()
    orders.send('videoAdjustRequest', { ...targets, patch, ...(resetKeys && { resetKeys }) })
  }

  // A clip whose track was not found gets the plain normalizer.
  const normalize = track && isCompositeVideoTrack(track) ? normalizeCompositeVideoTransform : normalizeVideoTransform
  const title =
    clips.length > 0
      ? t('mixEdit.speed.batchLabel', { count: clips.length })
      : t('inspector.selected', { name: localizedClipLabel(clip, t) })
  // The key follows the selection, for example from `a` to `a,b`, so the panel is mounted anew and
  // opens on its first tab. A clip without a volume shows 100, while a volume of 0 stays 0.
  return (
    <VideoSettingsPanel
      key={idsOf(chosen).join()}
      title={title}
      speed={speedOf(clip)}
      volume={clip.volume ?? 100}
      transform={normalize(clip.videoTransform)}
      adjust={normalizeVideoAdjust(clip.videoAdjust)}
      onOneClickSpeed={onOneClickSpeed}
      onSettingsChange={changeSettings}
      onTransformChange={changeTransform}
      onAdjustChange={(patch) => changeAdjust(patch)}
      onAdjustReset={(keys) => changeAdjust({}, keys)}
    />
  )
}
