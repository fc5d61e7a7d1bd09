// The heaviest commands on a timeline of 100 slots and more than 2000 clips. Drags run them on every pointer move.
import type { MixClip, MixProject, MixTrack } from '../../common/records/mix-project'
import { deleteClips } from './commands/delete'
import { moveClip } from './commands/move-clip'
import { pasteVideoClips } from './commands/paste-video'
import { fitSpeedToSlots } from './commands/speed-fit'
import { trimEditClipAt } from './commands/split'
import { updateVideoSettings } from './commands/video-settings'
import { importTtsLines } from './commands/voice-import'
import { updateVoiceSettings } from './commands/voice-settings'
import { editTrackOf, slotsOf } from './document/lookup'
import { isOrdinaryVideoTrack, isVoiceLane } from './document/track-rules'
import { copySlotToEditTrack } from './edit-track/fill'
import { randomProject } from './testing/random-project'
import { arrangeProject, DEFAULT_ARRANGE_OPTIONS } from './tidy/arrange'

const SECOND = 120000

function first<T>(items: readonly T[]): T {
  const [item] = items
  if (item === undefined) throw new Error('The timeline lacks what is to be measured')
  return item
}

const speech = (text: string) => ({ text, audioUrl: 'https://media.example/a.mp3', durationSec: 3, clientUuid: text })

/** Each changes the same timeline anew. */
function edits(plain: MixProject): (() => unknown)[] {
  const filled = (track: MixTrack) => track.clips.length > 0
  const [upper, lower] = plain.tracks.filter((track) => isOrdinaryVideoTrack(track) && filled(track))
  const video = first(upper?.clips ?? [])
  const [from, to] = [upper?.id ?? '', lower?.id ?? '']
  const project = copySlotToEditTrack(plain, from, video.storyboardClipId ?? '', 'video', 'copy')
  const copy = first(editTrackOf(project)?.clips ?? [])
  const slot = first(slotsOf(project))
  const voice = first(project.tracks.filter(isVoiceLane).flatMap((track) => track.clips))
  const clips = project.tracks.flatMap((track) => track.clips)
  const ids = (some: readonly MixClip[]) => some.map((clip) => clip.id)
  const rows = slotsOf(project).map(({ id }) => ({ storyboardClipId: id, lines: [speech('一，二'), speech('三，四')] }))
  const copied = (upper?.clips ?? []).slice(0, 10).map((clip) => ({ clip, trackId: from }))
  const paste = { clipId: 'pasted', storyboardId: 'slot', trackId: to, ticks: 0 }
  return [
    () => moveClip(project, slot.id, 'storyboard-main', 'storyboard-main', { timelineDuration: SECOND }),
    () => moveClip(project, slot.id, 'storyboard-main', 'storyboard-main', { timelineStart: 60 * SECOND }),
    () => moveClip(project, video.id, from, to, { timelineStart: 60 * SECOND }),
    () => trimEditClipAt(project, copy.id, copy.timelineStart + 1000, 'right'),
    () => deleteClips(project, ids(clips.slice(0, 50))),
    () => updateVideoSettings(project, video.id, { speed: 0.7 }, 'all'),
    () => updateVoiceSettings(project, voice.id, { speed: 0.7 }, 'all'),
    () => fitSpeedToSlots(project, new Set(ids(clips)), 'fill-storyboard', { includeHidden: true }),
    () => pasteVideoClips(project, copied, paste),
    () => importTtsLines(project, rows, 'append'),
    () => arrangeProject(project, DEFAULT_ARRANGE_OPTIONS),
  ]
}

function median(run: () => unknown): number {
  const times = Array.from({ length: 25 }, () => {
    const start = performance.now()
    run()
    return performance.now() - start
  })
  return times.sort((a, b) => a - b)[12] ?? 0
}

export const measures = [
  {
    name: 'command-ms',
    unit: 'ms',
    run: async () => {
      const runs = edits(randomProject(1, { slots: [100, 100], videoTracks: [8, 8], voiceGroups: [3, 3] }))
      // The first round lets the engine compile them all.
      runs.forEach(median)
      return Math.max(...runs.map(median))
    },
  },
]
