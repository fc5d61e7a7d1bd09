// What a voice says in a variant, and how long it may take over it.
import type { PreviewVariant } from '../../../../common/records/variant'

export interface DubbingSentence {
  text: string
  startSeconds: number
  durationSeconds: number
  /** Until the next sentence, and never past its slot. */
  limitSeconds: number
}

interface Span {
  text: string
  start: number
  end: number
}

const TOLERANCE = 1e-6

function spansOf({ textClips, durationSeconds }: PreviewVariant): Span[] {
  const spans = new Map<string, Span>()
  for (const { id, noDubbing, ...clip } of textClips) {
    const text = clip.text.trim()
    const start = Math.max(0, clip.timelineStart)
    const end = Math.min(durationSeconds, clip.timelineStart + clip.timelineDuration)
    if (noDubbing || !text || end <= start) continue
    // A text that runs over a cut lies there in pieces.
    const key = `${id || clip.timelineStart} ${text}`
    const known = spans.get(key) ?? { text, start, end }
    spans.set(key, { text, start: Math.min(known.start, start), end: Math.max(known.end, end) })
  }
  return [...spans.values()].sort((a, b) => a.start - b.start)
}

export function dubbingSentences(variant: PreviewVariant): DubbingSentence[] {
  const wholeEnd = variant.durationSeconds || Number.POSITIVE_INFINITY
  const slotEnds = variant.segments
    .map(({ timelineStart, durationSeconds }) => timelineStart + Math.max(0, durationSeconds))
    .sort((a, b) => a - b)
  return spansOf(variant).map(({ text, start, end }, index, spans) => {
    const next = spans[index + 1]?.start ?? Number.POSITIVE_INFINITY
    const slotEnd = slotEnds.find((slot) => slot > end - TOLERANCE) ?? wholeEnd
    const durationSeconds = end - start
    const limitSeconds = Math.max(durationSeconds, Math.min(next, slotEnd, wholeEnd) - start)
    return { text, startSeconds: start, durationSeconds, limitSeconds }
  })
}
