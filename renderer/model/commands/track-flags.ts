import type { MixProject, MixTrack } from '../../../common/records/mix-project'
import { edit } from '../document/edit'
import { trackById } from '../document/lookup'
import { isCompositeHeader, isCompositeLane, isFreeTextTrack } from '../document/track-rules'

export type TrackFlag = 'visible' | 'locked' | 'muted' | 'textHidden'

/** The tracks that are switched together: a voice group, or a text group. */
function groupOf(project: MixProject, track: MixTrack): MixTrack[] {
  if (track.voiceGroupId) return project.tracks.filter((other) => other.voiceGroupId === track.voiceGroupId)
  if (!isFreeTextTrack(track) || !track.textGroupId) return [track]
  return project.tracks.filter((other) => isFreeTextTrack(other) && other.textGroupId === track.textGroupId)
}

function muteVideos(track: MixTrack, isByHand: boolean): void {
  for (const clip of track.clips) {
    if (clip.kind !== 'video') continue
    clip.audioMuted = track.muted
    if (isByHand) clip.audioManualOverride = true
  }
}

function toggleComposite(draft: MixProject, header: MixTrack, flag: Exclude<TrackFlag, 'textHidden'>): void {
  const value = !header[flag]
  for (const track of [header, ...draft.tracks.filter(isCompositeLane)]) {
    track[flag] = value
    if (flag === 'muted') muteVideos(track, false)
  }
}

/** Tracks that are hidden take no part in films, and neither do their clips. */
function setVisible(track: MixTrack, visible: boolean): void {
  track.visible = visible
  if (track.kind === 'storyboard') return
  for (const clip of track.clips) {
    if (visible) delete clip.disabled
    else clip.disabled = true
  }
}

export const toggleTrackFlag = (project: MixProject, trackId: string, flag: TrackFlag): MixProject =>
  edit(project, (draft) => {
    const track = trackById(draft, trackId)
    if (!track || track.kind === 'guide') return false
    if (isCompositeHeader(track)) {
      if (flag === 'textHidden') return false
      toggleComposite(draft, track, flag)
      return true
    }
    const value = !track[flag]
    const group = groupOf(draft, track)
    if (flag === 'visible') for (const other of group) setVisible(other, value)
    else if (flag === 'textHidden') for (const other of group) other.textHidden = value
    else if (flag === 'locked' && isFreeTextTrack(track)) for (const other of group) other.locked = value
    else {
      track[flag] = value
      if (flag === 'muted' && (track.kind === 'video' || track.kind === 'edit')) muteVideos(track, true)
    }
    return true
  })

export const setCompositeCollapsed = (project: MixProject, collapsed: boolean): MixProject =>
  edit(project, (draft) => {
    const header = draft.tracks.find(isCompositeHeader)
    if (header) header.compositeCollapsed = collapsed
    return !!header
  })
