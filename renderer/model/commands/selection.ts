// Which of several candidates, voices, text groups and music tracks the editor shows. Films don't depend on it.
import type { ActiveSelection, MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { type ClipPlace, compareClips, findClip } from '../document/lookup'
import { isFreeTextTrack, isOrdinaryVideoTrack, isSubtitleLane, isVoiceLane } from '../document/track-rules'
import { textGroupIdOf } from '../tracks/text-groups'

/** Copies on the edit track are never saved: the clip that one stands for is remembered in its place. */
function savedPlace(project: MixProject, clipId: string | undefined): ClipPlace | undefined {
  const place = findClip(project, clipId)
  return place?.track.kind === 'edit' ? findClip(project, place.clip.editSourceClipId) : place
}

/** What speaks a slot in the voice group of a track. */
function voiceBeside(project: MixProject, track: MixTrack, slotId: string): MixClip | undefined {
  const lane = project.tracks.find((other) => isVoiceLane(other) && other.voiceGroupId === track.voiceGroupId)
  return lane?.clips.filter((clip) => clip.storyboardClipId === slotId).sort(compareClips)[0]
}

function withShown(selection: ActiveSelection, project: MixProject, { clip, track }: ClipPlace): ActiveSelection {
  const slotId = clip.storyboardClipId
  if (slotId && isOrdinaryVideoTrack(track)) return { ...selection, video: { ...selection.video, [slotId]: clip.id } }
  if (slotId && (isVoiceLane(track) || isSubtitleLane(track))) {
    const voice = isVoiceLane(track) ? clip : (voiceBeside(project, track, slotId) ?? clip)
    return { ...selection, voice: { ...selection.voice, [slotId]: voice.id } }
  }
  if (isFreeTextTrack(track)) return { ...selection, textGroupId: textGroupIdOf(track) }
  return track.kind === 'bgm' ? { ...selection, bgmTrackId: track.id } : selection
}

const isSame = (a: ActiveSelection, b: ActiveSelection): boolean => JSON.stringify(a) === JSON.stringify(b)

function remember(project: MixProject, activeSelection: ActiveSelection): MixProject {
  return isSame(project.activeSelection ?? {}, activeSelection) ? project : { ...project, activeSelection }
}

/**
 * Remembers the selected clip, and shows it in place of what else its slot, or the timeline, offers of its kind. Without a
 * clip nothing is selected, and what is on show stays. Belongs to no undo step.
 */
export function selectClip(project: MixProject, clipId: string | undefined): MixProject {
  const { selectedClipId, ...shown } = project.activeSelection ?? {}
  const place = savedPlace(project, clipId)
  return remember(project, place ? { ...withShown(shown, project, place), selectedClipId: place.clip.id } : shown)
}

/** Shows the texts of a group in place of those of the others. */
export const showTextGroup = (project: MixProject, textGroupId: string): MixProject =>
  remember(project, { ...project.activeSelection, textGroupId })

/** The candidate on show in a slot: the chosen one, else that of the topmost track, else the one imported last. */
export function shownCandidate(project: MixProject, slotId: string): MixClip | undefined {
  const tracks = project.tracks.filter((track) => isOrdinaryVideoTrack(track) && track.visible && !track.acceptsDrop)
  const offeredBy = (track: MixTrack | undefined) =>
    track?.clips.filter((clip) => clip.storyboardClipId === slotId && !clip.storyboardHidden && !clip.disabled) ?? []
  const offered = tracks.flatMap(offeredBy)
  const chosen = offered.find((clip) => clip.id === project.activeSelection?.video?.[slotId])
  const imported = (clip: MixClip) => clip.importOrder ?? 0
  return chosen ?? offeredBy(tracks[0])[0] ?? offered.sort((a, b) => imported(b) - imported(a))[0]
}

/** The voice group on show in a slot: the chosen one, else the first that has something to say there. */
export function shownVoiceGroupId(project: MixProject, slotId: string): string | undefined {
  const chosenId = project.activeSelection?.voice?.[slotId]
  const speaking = project.tracks.filter(
    (track) =>
      (isVoiceLane(track) || isSubtitleLane(track)) &&
      track.visible &&
      track.clips.some((clip) => clip.storyboardClipId === slotId && !clip.disabled),
  )
  const chosen = speaking.find((track) => track.clips.some((clip) => clip.id === chosenId))
  return (chosen ?? speaking[0])?.voiceGroupId
}
