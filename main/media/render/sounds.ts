// The sound track: every sound is cut, retimed and put in its place, then all are added up and kept from clipping.
import { clamp, finiteOr } from '../../../common/numbers'
import { DEFAULT_BGM_VOLUME, type VariantAudioClip, type VariantBgmClip } from '../../../common/records/variant'
import { snapSecondsToFrame } from '../../../common/transitions'
import type { FilterGraph, Label } from './filter-graph'
import { type ClipSource, type PictureSource, type RenderSources, type SegmentSource, speedOf } from './sources'

const SAMPLE_RATE = 48000
const ATEMPO_MIN = 0.5
const ATEMPO_MAX = 100
const ATEMPO_MAX_STAGES = 5
/** AAC adds up to a seventh to loud sounds; heard peaks then stay below 0.95. */
const PEAK_BEFORE_ENCODING = 0.82
/** Read beyond what is played, since seeking in compressed sound is not exact. */
const VOICE_INPUT_TRIM_HEADROOM = 0.2

/** Factors within reach of FFmpeg's tempo filter, whose product is the speed. */
export function atempoFactors(speed: number): number[] {
  let rest = speedOf(speed)
  if (Math.abs(rest - 1) < 0.000001) return []
  const factors: number[] = []
  while (rest < ATEMPO_MIN && factors.length < ATEMPO_MAX_STAGES) {
    factors.push(ATEMPO_MIN)
    rest /= ATEMPO_MIN
  }
  return [...factors, clamp(rest, ATEMPO_MIN, ATEMPO_MAX)]
}

const tempo = (speed: number) => atempoFactors(speed).map((factor) => `atempo=${Number(factor.toFixed(6))}`)

/**
 * The house format. Sound that starts later than its picture, or has gaps, keeps its place. A single channel goes to both
 * sides as loud as it is, as players do it; left to itself, FFmpeg takes 3 dB away.
 */
const DECODED = [
  `aresample=${SAMPLE_RATE}:async=1:first_pts=0`,
  'aformat=sample_fmts=fltp:channel_layouts=mono|stereo',
  'pan=stereo|FL=FL+FC|FR=FR+FC',
]
const volume = (gain: number) => gain !== 1 && `volume=${gain.toFixed(3)}`
const cut = (length: number) => `atrim=end=${length.toFixed(6)}`
const fadeOut = (length: number, fade: number) =>
  fade > 0.01 && `afade=t=out:st=${Math.max(0, length - fade).toFixed(6)}:d=${fade.toFixed(6)}`
const startAt = (start: number) => start > 0 && `adelay=${Math.round(start * SAMPLE_RATE)}S:all=1`

const silence = (length: number) => [`anullsrc=r=${SAMPLE_RATE}:cl=stereo`, 'aformat=sample_fmts=fltp', cut(length)]

/**
 * Without its pictures. All sounds of a film are read by one command, which Windows keeps short: so the formats that
 * may be read are not named again for files that were measured before.
 */
const soundInput = (graph: FilterGraph, file: string, range: readonly string[] = []): Label =>
  `${graph.input([...range, '-vn', '-i', file])}:a:0`
const readFrom = (start: number, length: number) => [
  ...['-ss', Math.max(0, start || 0).toFixed(6)],
  ...['-t', length.toFixed(6)],
]

/** One sound for all segments, in the order and lengths of their pictures. */
function addSegmentSounds(graph: FilterGraph, segments: readonly SegmentSource[], fps: number): Label | undefined {
  const isHeard = ({ hasAudio, segment }: SegmentSource) => hasAudio && !segment.muted
  if (!segments.some(isHeard)) return
  const sounds = segments.map((source, index) => {
    const { file, segment, speed, read } = source
    const length = source.shown / fps
    if (!isHeard(source)) return graph.filter([], silence(length))
    // The picture that a transition leaves from is a held one, without sound.
    const overlap = (segments[index - 1]?.tail ?? 0) / fps
    return graph.filter(soundInput(graph, file, readFrom(read.seekStart, read.readable)), [
      ...DECODED,
      ...tempo(speed),
      volume(clamp(finiteOr(segment.volume, 100) / 100, 0, 1)),
      overlap > 0 && `afade=t=in:d=${overlap.toFixed(6)}`,
      'apad',
      cut(length),
    ])
  })
  return graph.filter(sounds, [`concat=n=${sounds.length}:v=0:a=1`])
}

function addMusic(
  graph: FilterGraph,
  { file, clip }: ClipSource<VariantBgmClip>,
  duration: number,
  startOf: (seconds: number) => number,
): Label {
  const range = clip.loop ? [] : readFrom(clip.sourceStart, Math.max(0.05, clip.sourceDuration || 0))
  const length = Math.max(0.05, Math.min(clip.timelineDuration, duration))
  return graph.filter(soundInput(graph, file, range), [
    ...DECODED,
    clip.loop && 'aloop=loop=-1:size=2e+09',
    ...tempo(clamp(speedOf(clip.speed), 0.5, 2)),
    cut(length),
    volume(clamp(finiteOr(clip.volume, DEFAULT_BGM_VOLUME) / 100, 0, 1.5)),
    fadeOut(length, Math.min(1, length)),
    startAt(startOf(clip.timelineStart)),
  ])
}

function addVoice(
  graph: FilterGraph,
  { file, clip }: ClipSource<VariantAudioClip>,
  startOf: (seconds: number) => number,
): Label {
  const speed = speedOf(clip.speed)
  const length = Math.max(0.05, clip.durationSeconds)
  const range = readFrom(clip.sourceStart, length * speed + VOICE_INPUT_TRIM_HEADROOM)
  return graph.filter(soundInput(graph, file, range), [
    ...DECODED,
    cut(length * speed),
    ...tempo(speed),
    volume(clamp(finiteOr(clip.volume, 100) / 100, 0, 1)),
    cut(length),
    fadeOut(length, clip.fadeOutSeconds ?? 0),
    startAt(startOf(clip.startSeconds)),
  ])
}

function addPictureSound(
  graph: FilterGraph,
  { file, clip }: PictureSource,
  duration: number,
  startOf: (seconds: number) => number,
): Label {
  const speed = speedOf(clip.speed)
  const length = Math.min(clip.timelineDuration, duration)
  const range = readFrom(clip.sourceStart, Math.max(0.05, clip.sourceDuration || 0, clip.timelineDuration * speed))
  return graph.filter(soundInput(graph, file, range), [
    ...DECODED,
    ...tempo(speed),
    volume(clamp(finiteOr(clip.volume, 100) / 100, 0, 1)),
    cut(length),
    startAt(startOf(clip.timelineStart)),
  ])
}

/** Several pieces of music share the level of one. */
const mixMusic = (graph: FilterGraph, music: readonly Label[]): Label[] =>
  music.length < 2 ? [...music] : [graph.filter(music, [`amix=inputs=${music.length}:dropout_transition=0`])]

/** Nothing for a film in which nothing sounds. */
export function addSounds(
  graph: FilterGraph,
  { segments, music, voices, pictures }: RenderSources,
  duration: number,
  fps: number,
): Label | undefined {
  const startOf = (seconds: number) => snapSecondsToFrame(seconds, fps)
  const original = addSegmentSounds(graph, segments, fps)
  const sounds = [
    ...(original ? [original] : []),
    ...mixMusic(
      graph,
      music.map((source) => addMusic(graph, source, duration, startOf)),
    ),
    ...voices.map((source) => addVoice(graph, source, startOf)),
    ...pictures
      .filter(({ hasAudio, clip }) => hasAudio && !clip.muted)
      .map((source) => addPictureSound(graph, source, duration, startOf)),
  ]
  if (!sounds.length) return
  const sum = sounds.length > 1 && `amix=inputs=${sounds.length}:dropout_transition=0:normalize=0`
  return graph.filter(sounds, [sum, cut(duration), `alimiter=limit=${PEAK_BEFORE_ENCODING}:level=false`])
}
