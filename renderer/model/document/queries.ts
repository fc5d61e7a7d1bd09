import type { MixClip, MixClipKind, MixProject, MixTrackKind } from '../../../common/records/mix-project'
import type { ClipPlace } from './lookup'
import { isVoiceLane } from './track-rules'

function assetIdsOn(project: MixProject, trackKind: MixTrackKind, clipKind: MixClipKind): string[] {
  const clips = project.tracks.filter((track) => track.kind === trackKind).flatMap((track) => track.clips)
  return [...new Set(clips.filter((clip) => clip.kind === clipKind).map((clip) => clip.assetId))].sort()
}

/** What the material panels mark as used. */
export const usedAssetIds = (project?: MixProject | null): Record<'video' | 'audio' | 'sticker', string[]> => ({
  video: project ? assetIdsOn(project, 'video', 'video') : [],
  audio: project ? assetIdsOn(project, 'bgm', 'audio') : [],
  sticker: project ? assetIdsOn(project, 'sticker', 'sticker') : [],
})

/** The task that a clip of its own video or voice belongs to. */
const taskOf = (clip: MixClip, media: 'video' | 'voice'): string | undefined =>
  new RegExp(`^task-(\\d+)-${media}$`).exec(clip.assetId)?.[1]

const taskVideoClips = (project: MixProject): { clip: MixClip; task: string }[] =>
  project.tracks
    .filter((track) => track.kind === 'video')
    .flatMap((track) => track.clips)
    .flatMap((clip) => {
      const task = clip.kind === 'video' ? taskOf(clip, 'video') : undefined
      return task ? [{ clip, task }] : []
    })

/** Voice groups that carry the voice of the task's own video. */
export function originalVoiceGroupIds(project: MixProject): Set<string> {
  const tasks = new Set(taskVideoClips(project).map(({ task }) => task))
  const isOriginal = (clip: MixClip) =>
    clip.kind === 'voice' && (!!clip.originalVoiceover || tasks.has(taskOf(clip, 'voice') ?? ''))
  const lanes = project.tracks.filter((track) => isVoiceLane(track) && track.clips.some(isOriginal))
  return new Set(lanes.flatMap((track) => track.voiceGroupId ?? []))
}

/** Clips of the task's own video whose voice lies on a lane of its own. */
export function originalVideoClipIds(project: MixProject): Set<string> {
  const voices = project.tracks.filter(isVoiceLane).flatMap((track) => track.clips)
  const tasks = new Set(voices.flatMap((clip) => (clip.kind === 'voice' ? (taskOf(clip, 'voice') ?? []) : [])))
  return new Set(taskVideoClips(project).flatMap(({ clip, task }) => (tasks.has(task) ? clip.id : [])))
}

/** A voice copy of the edit track stands for the clip on its lane; other clips stand for themselves. */
export function voiceSourceOf(project: MixProject, place: ClipPlace): ClipPlace | undefined {
  if (place.track.kind !== 'edit') return place
  const { editSourceClipId, editSourceRootClipId, editSourceTrackId, storyboardClipId } = place.clip
  const sourceId = editSourceClipId || editSourceRootClipId
  const lanes = project.tracks.filter(isVoiceLane)
  for (const track of lanes) {
    const clip = track.clips.find((candidate) => candidate.kind === 'voice' && candidate.id === sourceId)
    if (clip) return { track, clip }
  }
  const track = lanes.find((lane) => lane.id === editSourceTrackId)
  const clip = track?.clips.find(
    (candidate) => candidate.kind === 'voice' && !!storyboardClipId && candidate.storyboardClipId === storyboardClipId,
  )
  return track && clip && { track, clip }
}
