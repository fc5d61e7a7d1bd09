// The voice clips of a variant in another voice.
import type { PreviewVariant, VariantAudioClip } from '../../../../common/records/variant'
import { dubbingKey } from '../../../workbench/dubbing/dubbing-requests'
import type { DubbedSources } from '../../../workbench/dubbing/run-dubbing'
import { type DubbingSentence, dubbingSentences } from './sentences'

/**
 * Longer speech is cut at the end of its room rather than sped up further.
 */
export const MAX_DUB_SPEED = 4
const SHORTEST_CLIP = 0.05
/**
 * Gaps and remnants up to this length, in seconds, are dropped.
 */
const SHORTEST_PIECE = 0.01

type Span = readonly [start: number, end: number]

/**
 * The floor keeps the divisor in `placeSentence` above zero.
 */
const roomOf = ({ limitSeconds }: DubbingSentence) => Math.max(SHORTEST_CLIP, limitSeconds)
const spanOf = ({ startSeconds, durationSeconds }: VariantAudioClip): Span => [
  startSeconds,
  startSeconds + durationSeconds,
]

/** Spoken faster where it is longer than its room. */
function placeSentence(
  sentence: DubbingSentence,
  { url, materialId, durationSeconds: length }: { url: string; materialId: string; durationSeconds: number },
  askedSpeed: number,
): VariantAudioClip {
  const room = roomOf(sentence)
  // Rounded to hundredths: 6 s in a room of 4 s gives 1.5.
  const fitting = Math.round(Math.max(askedSpeed, length / room) * 100) / 100
  // The asked speed is compared again because rounding can fall below it: 1.234 would become 1.23.
  const speed = length > 0 ? Math.min(MAX_DUB_SPEED, Math.max(askedSpeed, fitting)) : askedSpeed
  // Rounding down can leave the speech a little too long, so the room still limits it: 4.01 s in 4
  // s gives speed 1 and a clip of 4 s.
  const durationSeconds = length > 0 ? Math.max(SHORTEST_CLIP, Math.min(room, length / speed)) : room
  return { materialId, url, startSeconds: sentence.startSeconds, durationSeconds, sourceStart: 0, speed, volume: 100 }
}

/** What no clip covers of a window. */
export function uncoveredSpans([from, to]: Span, clips: readonly VariantAudioClip[]): Span[] {
  const spans: Span[] = []
  let open = from
  // Sorted by start, so one pass is enough: `open` is the end of what is covered so far.
  for (const [start, end] of clips.map(spanOf).sort(([a], [b]) => a - b)) {
    if (start >= to) break
    // Where clips overlap, this span runs backwards; the filter at the end removes it.
    spans.push([open, start])
    // A clip that lies within an earlier one must not move `open` back.
    open = Math.max(open, end)
  }
  return [...spans, [open, to] as const].filter(([start, end]) => end - start > SHORTEST_PIECE)
}

export function clipToWindow(clip: VariantAudioClip, [from, to]: Span): VariantAudioClip | undefined {
  const [clipStart, clipEnd] = spanOf(clip)
  const startSeconds = Math.max(from, clipStart)
  const durationSeconds = Math.min(to, clipEnd) - startSeconds
  if (durationSeconds <= SHORTEST_PIECE) return undefined
  // Time on the timeline counts `speed` times in the source: cutting 2 s off the front at speed 2
  // skips 4 s of audio.
  const sourceStart = clip.sourceStart + (startSeconds - clipStart) * clip.speed
  return { ...clip, startSeconds, durationSeconds, sourceStart }
}

/** Nothing when the voice says none of the variant's sentences. Those it lacks keep the variant's own voice. */
export function dubbedClips(
  variant: PreviewVariant,
  voiceId: number,
  speed: number,
  sources: DubbedSources,
): VariantAudioClip[] | undefined {
  // Filled while the clips are built, so it may be read only after that `flatMap`.
  const missing: DubbingSentence[] = []
  const clips = dubbingSentences(variant).flatMap((sentence) => {
    const source = sources.get(dubbingKey(voiceId, sentence.text))
    if (source?.url) return placeSentence(sentence, source, speed)
    missing.push(sentence)
    return []
  })
  if (!clips.length) return undefined
  // Gaps are measured against all new clips, not just the neighbours, so the old voice does not
  // speak over a new one that reaches into the room.
  const own = missing
    .flatMap((sentence) => uncoveredSpans([sentence.startSeconds, sentence.startSeconds + roomOf(sentence)], clips))
    .flatMap((span) => (variant.audioClips ?? []).flatMap((clip) => clipToWindow(clip, span) ?? []))
  return [...clips, ...own].sort((a, b) => a.startSeconds - b.startSeconds)
}
