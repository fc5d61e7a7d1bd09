// Colours and placement of video clips. A change on a copy reaches its source, and one on a source its copies.
import type { MixClip, MixProject, MixTrack, VideoAdjust, VideoTransform } from '../../../common/records/mix-project'
import {
  normalizeCompositeVideoTransform,
  normalizeVideoAdjust,
  normalizeVideoTransform,
  VIDEO_ADJUST_KEYS,
  type VideoAdjustKey,
  videoAdjustOrNone,
  videoTransformOrNone,
} from '../../../common/video-look'
import { edit } from '../document/edit'
import { clipPlaces, editTrackOf, isClipLocked } from '../document/lookup'
import { isCompositeVideoTrack } from '../document/track-rules'
import { editCopiesOf } from '../edit-track/follow-clip'

type Look = 'videoAdjust' | 'videoTransform'

function setLook(clip: MixClip, field: Look, value: VideoAdjust | VideoTransform | undefined): void {
  if (value) Object.assign(clip, { [field]: value })
  else delete clip[field]
}

const restyle = (
  project: MixProject,
  clipIds: readonly string[],
  field: Look,
  lookOf: (clip: MixClip, track: MixTrack) => VideoAdjust | VideoTransform | undefined,
): MixProject =>
  edit(project, (draft) => {
    const places = clipPlaces(draft, [
      ...clipIds,
      ...(editTrackOf(draft)?.clips ?? []).map((copy) => copy.editSourceClipId || copy.editSourceRootClipId),
    ])
    const reached = new Set<MixClip>()
    for (const id of clipIds) {
      const place = places.get(id)
      if (place?.clip.kind !== 'video' || isClipLocked(draft, place)) continue
      const { clip, track } = place
      setLook(clip, field, lookOf(clip, track))
      reached.add(clip)
      const sourceId = track.kind === 'edit' ? clip.editSourceClipId || clip.editSourceRootClipId : undefined
      const source = places.get(sourceId ?? '')?.clip
      if (source?.kind !== 'video') continue
      setLook(source, field, clip[field])
      reached.add(source)
    }
    for (const clip of reached) for (const copy of editCopiesOf(draft, clip.id)) setLook(copy, field, clip[field])
    return reached.size > 0
  })

export function applyVideoAdjust(
  project: MixProject,
  clipIds: readonly string[],
  values: Partial<VideoAdjust>,
  { resetKeys = [] }: { resetKeys?: readonly VideoAdjustKey[] } = {},
): MixProject {
  const neutral = Object.fromEntries(resetKeys.map((key) => [key, 0]))
  const given = Object.fromEntries(
    VIDEO_ADJUST_KEYS.flatMap((key) => (typeof values[key] === 'number' ? [[key, values[key]]] : [])),
  )
  return restyle(project, clipIds, 'videoAdjust', (clip) =>
    videoAdjustOrNone({ ...normalizeVideoAdjust(clip.videoAdjust), ...neutral, ...given }),
  )
}

export const applyVideoTransform = (
  project: MixProject,
  clipIds: readonly string[],
  patch: Partial<VideoTransform>,
): MixProject =>
  restyle(project, clipIds, 'videoTransform', ({ videoTransform }, track) =>
    isCompositeVideoTrack(track)
      ? normalizeVideoTransform({ ...normalizeCompositeVideoTransform(videoTransform), ...patch })
      : videoTransformOrNone({ ...normalizeVideoTransform(videoTransform), ...patch }),
  )
