import type { MixProject } from '../../../common/records/mix-project'
import { clampClipSpeed } from '../document/clip-values'
import { coverClips, edit, findUnlockedClip } from '../document/edit'
import { speedOf } from '../document/lookup'
import { setVolume } from '../edit-track/follow-clip'
import type { ClipSettingsPatch } from './video-settings'

/** Speed is set for single clips only. */
export const updateBgmSettings = (
  project: MixProject,
  clipId: string,
  { volume, speed }: ClipSettingsPatch,
  scope: 'clip' | 'track' | 'all' = 'clip',
): MixProject =>
  edit(project, (draft) => {
    const place = findUnlockedClip(draft, clipId)
    if (place?.clip.kind !== 'audio' || place.track.kind !== 'bgm') return false
    const { clip, track } = place
    const everywhere = draft.tracks.filter((other) => other.kind === 'bgm' && !other.locked)
    const tracks = scope === 'all' ? everywhere : [track]
    const targets = scope === 'clip' ? [clip] : tracks.flatMap((other) => other.clips)
    if (volume !== undefined) {
      for (const target of targets) if (target.kind === 'audio') setVolume(draft, target, volume)
    }
    if (scope === 'clip' && speed !== undefined && clampClipSpeed(speed) !== speedOf(clip)) {
      clip.speed = clampClipSpeed(speed)
      const source = Math.max(1, clip.sourceDuration || clip.sourceTotalDuration)
      clip.timelineDuration = Math.max(1, Math.round(source / clip.speed))
      coverClips(draft, [clip])
    }
    return true
  })
