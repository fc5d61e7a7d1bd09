import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'

/**
 * The working copy of a command: own tracks and clips. Style records of the clips (`textStyle`, `transition` ...)
 * stay shared, so a command puts a new record in their place.
 */
export function cloneProject(project: MixProject): MixProject {
  return {
    ...project,
    frameRate: { ...project.frameRate },
    tracks: project.tracks.map((track) => ({ ...track, clips: track.clips.map((clip) => ({ ...clip })) })),
  }
}

function keepClips(project: MixProject, keep: (clip: MixClip, track: MixTrack) => boolean): MixProject {
  let changed = false
  const tracks = project.tracks.map((track) => {
    const clips = track.clips.filter((clip) => keep(clip, track))
    if (clips.length === track.clips.length) return track
    changed = true
    return { ...track, clips }
  })
  return changed ? { ...project, tracks } : project
}

export const withoutDisabledClips = (project: MixProject): MixProject => keepClips(project, (clip) => !clip.disabled)

/** Clips of the edit track are copies that only live while a page edits the project. */
export const clearEditTrackClips = (project: MixProject): MixProject =>
  keepClips(project, (_, track) => track.kind !== 'edit')
