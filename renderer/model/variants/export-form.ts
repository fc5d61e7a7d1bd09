/*
 * Reduces a preview variant to its export fields, preferring the source segments, passing texts
 * through withEmojiPictures and omitting optional lists that are absent.
 */
import type { ExportVariant, PreviewVariant } from '../../../common/records/variant'
import { withEmojiPictures } from '../text/emoji-pictures'

/** What the renderer needs of a variant. */
export function toExportVariant(variant: PreviewVariant): ExportVariant {
  // A name of blanks trims to an empty string, so the spread below adds no name.
  const name = variant.name?.trim()
  const { textClips, stickerClips, compositeVideoClips, audioClips, bgmClips } = variant
  return {
    id: variant.id,
    index: variant.index,
    ...(name && { name }),
    durationSeconds: variant.durationSeconds,
    segments: variant.sourceSegments ?? variant.segments,
    textClips: textClips.map(withEmojiPictures),
    ...(stickerClips && { stickerClips }),
    ...(compositeVideoClips && { compositeVideoClips }),
    ...(audioClips && { audioClips }),
    ...(bgmClips && { bgmClips }),
  }
}
