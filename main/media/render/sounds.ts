// The sound track: every sound is cut, retimed and put in its place, then all are added up and kept from clipping.
import { clamp, finiteOr } from '../../../common/numbers'
import { DEFAULT_BGM_VOLUME, type VariantAudioClip, type VariantBgmClip } from '../../../common/records/variant'
import { snapSecondsToFrame } from '../../../common/transitions'
import { mediaInput } from '../media-input'
import type { FilterGraph, Label } from './filter-graph'
import { type ClipSource, type PictureSource, type RenderSources, type SegmentSource, speedOf } from './sources'

const SAMPLE_RATE = 48000
const ATEMPO_MIN = 0.5
const ATEMPO_MAX = 100
const ATEMPO_MAX_STAGES = 5
/** AAC adds up to a twentieth to loud sounds; heard peaks then stay below 0.95. */
const PEAK_BEFORE_ENCODING = 0.89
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

/** The house format. Sound that starts later than its picture, or has gaps, keeps its place. */
const DECODED = [`aresample=${SAMPLE_RATE}:async=1:first_pts=0`, `aformat=sample_fmts=fltp:channel_layouts=stereo`]
const volume = (gain: number) => gain !== 1 && `volume=${gain.toFixed(3)}`
const cut = (length: number) => `atrim=end=${length.toFixed(6)}`
const fadeOut = (length: number, fade: number) =>
  fade > 0.01 && `afade=t=out:st=${Math.max(0, length - fade).toFixed(6)}:d=${fade.toFixed(6)}`
const startAt = (start: number) => start > 0 && `adelay=${Math.round(start * SAMPLE_RATE)}S:all=1`

const silence = (length: number) => [`anullsrc=r=${SAMPLE_RATE}:cl=stereo`, 'aformat=sample_fmts=fltp', cut(length)]

/**
 * One sound for all segments, in the order and lengths of their pictures. Mixed side by side instead,
 * every file would be read from the start, and its pictures pile up until their turn comes.
 */
function addSegmentSounds(
  graph: FilterGraph,
  inputs: readonly number[],
  segments: readonly SegmentSource[],
): Label | undefined {
  const isHeard = ({ hasAudio, segment }: SegmentSource) => hasAudio && !segment.muted
  if (!segments.some(isHeard)) return
  const sounds = segments.map((source, index) => {
    const { segment, speed, aligned } = source
    const length = aligned.videoLength - aligned.tail
    if (!isHeard(source)) return graph.filter([], silence(length))
    // The picture that a transition leaves from is a held one, without sound.
    const overlap = segments[index - 1]?.aligned.tail ?? 0
    return graph.filter(`${inputs[index]}:a:0`, [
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
  const range = [
    '-ss',
    String(Math.max(0, clip.sourceStart || 0)),
    '-t',
    String(Math.max(0.05, clip.sourceDuration || 0)),
  ]
  const input = graph.input([...(clip.loop ? [] : range), ...mediaInput(file)])
  const length = Math.max(0.05, Math.min(clip.timelineDuration, duration))
  return graph.filter(`${input}:a:0`, [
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
  const read = String(length * speed + VOICE_INPUT_TRIM_HEADROOM)
  const input = graph.input(['-ss', String(Math.max(0, clip.sourceStart || 0)), '-t', read, ...mediaInput(file)])
  return graph.filter(`${input}:a:0`, [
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
  input: number,
  { clip }: PictureSource,
  duration: number,
  startOf: (seconds: number) => number,
): Label {
  const length = Math.min(clip.timelineDuration, duration)
  return graph.filter(`${input}:a:0`, [
    ...DECODED,
    ...tempo(speedOf(clip.speed)),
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
  inputs: { segments: readonly number[]; pictures: readonly number[] },
  duration: number,
  fps: number,
): Label | undefined {
  const startOf = (seconds: number) => snapSecondsToFrame(seconds, fps)
  const original = addSegmentSounds(graph, inputs.segments, segments)
  const sounds = [
    ...(original ? [original] : []),
    ...mixMusic(
      graph,
      music.map((source) => addMusic(graph, source, duration, startOf)),
    ),
    ...voices.map((source) => addVoice(graph, source, startOf)),
    ...pictures.flatMap((source, index) =>
      source.hasAudio && !source.clip.muted
        ? [addPictureSound(graph, inputs.pictures[index] as number, source, duration, startOf)]
        : [],
    ),
  ]
  if (!sounds.length) return
  const sum = sounds.length > 1 && `amix=inputs=${sounds.length}:dropout_transition=0:normalize=0`
  return graph.filter(sounds, [sum, cut(duration), `alimiter=limit=${PEAK_BEFORE_ENCODING}:level=false`])
}
