// Texts of the timeline, laid out as films have them.
import type { VideoTransform } from '../../../common/records/mix-project'
import type { KeywordPaint, VariantTextClip } from '../../../common/records/variant'
import { isWithin } from '../../../common/span'
import { normalizeCompositeVideoTransform } from '../../../common/video-look'
import { onFontsLoaded } from '../../model/text/measure-element'
import { layoutOnVideo } from '../../model/variants/composite-text'
import { layoutText } from '../../model/variants/text-layout'
import type { PlaybackTextClip, PlaybackVideoClip } from '../playback-snapshot'

let fonts = 0
const listeners = new Set<() => void>()
onFontsLoaded(() => {
  fonts++
  for (const listener of listeners) listener()
})

/** Rises whenever texts may take another room than before. */
export const fontsVersion = (): number => fonts
export function subscribeFonts(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** The video of the composite group that carries what begins at this time; without one its usual place. */
export const videoBelow = (videos: readonly PlaybackVideoClip[], seconds: number): VideoTransform =>
  normalizeCompositeVideoTransform(videos.find((clip) => isWithin(clip, seconds))?.videoTransform)

const layouts = new WeakMap<PlaybackTextClip, { key: string; layout: VariantTextClip }>()

export function layoutTimelineText(
  clip: PlaybackTextClip,
  paint: KeywordPaint | undefined,
  videos: readonly PlaybackVideoClip[],
): VariantTextClip {
  const video = clip.composite ? videoBelow(videos, clip.timelineStart) : undefined
  const key = JSON.stringify([fonts, paint, video])
  const known = layouts.get(clip)
  if (known?.key === key) return known.layout
  const { id, text, style, timelineStart, timelineDuration } = clip
  const layout = {
    ...(video ? layoutOnVideo(text, style, video, paint) : layoutText(text, style, paint)),
    id,
    timelineStart,
    timelineDuration,
  }
  layouts.set(clip, { key, layout })
  return layout
}
