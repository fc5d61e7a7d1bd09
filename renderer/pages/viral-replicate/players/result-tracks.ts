// What is heard under a replicated film, in the players as in the downloaded file.
import { clamp, toFiniteNumber } from '../../../../common/numbers'
import type { CloneMixRequest, ClonePlayback, CloneTask } from '../../../../common/records/clone'
import { translate } from '../../../i18n/translate'
import type { AudioTrack } from '../../../playback/in-step/film-sounds'

const HALF = 50
export const DEFAULT_PLAYBACK: ClonePlayback = { voiceVolume: HALF, bgmVolume: HALF, bgmStart: 0 }
/** Too quiet to be heard; the file would otherwise get the film's own sound. */
const INAUDIBLE = 0.0001

const voiceTrackGain = (volume: number): number => (clamp(volume, 0, 100) / HALF) * 1.5
const bgmTrackGain = (volume: number): number => (clamp(volume, 0, 100) / HALF) * 0.1

type Sounds = Pick<
  CloneTask,
  'audio' | 'voiceAudioUrl' | 'bgmFile' | 'originAudioUrl' | 'originVocalUrl' | 'originAccompUrl'
>

export function buildResultTracks(
  task: Sounds,
  { voiceVolume, bgmVolume, bgmStart }: ClonePlayback = DEFAULT_PLAYBACK,
): AudioTrack[] {
  const { voiceAudioUrl: voice, bgmFile } = task
  const bgm = bgmFile?.url
  // Whoever asked for a silent film hears nothing of the reference video.
  const origin = (key: AudioTrack['key'], url: string | undefined): AudioTrack[] =>
    url && task.audio !== 0 ? [{ key, url, gain: 1 }] : []
  if (!voice && !bgm) return origin('origin', task.originAudioUrl)
  return [
    ...(voice ? [] : origin('origin-vocal', task.originVocalUrl)),
    ...(bgm ? [] : origin('origin-bgm', task.originAccompUrl)),
    ...(voice && voiceVolume > 0 ? [{ key: 'voice', url: voice, gain: voiceTrackGain(voiceVolume) } as const] : []),
    ...(bgm && bgmVolume > 0
      ? [{ key: 'bgm', url: bgm, name: bgmFile.name, gain: bgmTrackGain(bgmVolume), offsetSec: bgmStart } as const]
      : []),
  ]
}

/** Whether the film's own sound gives way to tracks, even to such as are turned down to nothing. */
export const hasOwnTracks = (task: Sounds): boolean => buildResultTracks(task).length > 0

function exportTracks(task: Sounds, playback: ClonePlayback): CloneMixRequest['tracks'] {
  const tracks = buildResultTracks(task, playback)
  const [silent] = tracks.length ? [] : buildResultTracks(task)
  if (silent) return [{ url: silent.url, gain: INAUDIBLE, startSec: 0 }]
  return tracks.map(({ url, name, gain, offsetSec = 0 }) => ({ url, name, gain, startSec: offsetSec }))
}

/** Asks for the film as it is heard in the players; nothing without a film. */
export function mixRequestOf(
  task: CloneTask,
  playback: ClonePlayback,
  durationSec = task.duration ?? 0,
): CloneMixRequest | undefined {
  const videoUrl = task.resultUrl || task.resultFile?.url
  if (!videoUrl) return undefined
  const filename = task.resultFile?.name || translate('aiFilm.export.fileName', { id: task.id })
  return { videoUrl, filename, durationSec, tracks: exportTracks(task, playback) }
}

export function parsePlaybackSettings({ playbackJson }: Pick<CloneTask, 'playbackJson'>): ClonePlayback {
  let stored: Partial<Record<keyof ClonePlayback, unknown>> | null
  try {
    stored = JSON.parse(playbackJson || '{}')
  } catch {
    return DEFAULT_PLAYBACK
  }
  const volume = (value: unknown) => clamp(Math.round(toFiniteNumber(value) ?? HALF), 0, 100)
  const bgmStart = toFiniteNumber(stored?.bgmStart) ?? 0
  return {
    voiceVolume: volume(stored?.voiceVolume),
    bgmVolume: volume(stored?.bgmVolume),
    bgmStart: Math.max(0, bgmStart),
  }
}
