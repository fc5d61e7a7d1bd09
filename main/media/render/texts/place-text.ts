// Lays a text into the film's frame as a browser lays it into its box. Lengths are pixels of the film.
import type { EmojiPicture } from '../../../../common/records/variant'
import type { SubtitleRun } from '../../../../common/text/keywords'
import type { TextLayout } from '../../../../common/text/layout'
import { DESIGN_HEIGHT, DESIGN_WIDTH, TEXT_BOX_PADDING_X, TEXT_BOX_PADDING_Y } from '../../../../common/text/measures'
import type { Paint } from '../../../../common/text/paint'
import type { Stage } from '../stage'
import { separateEmoji } from './emoji-layers'
import type { FilmFont } from './film-font'
import type { PlacedText } from './placed-text'

export interface TextFonts {
  main: FilmFont
  keyword?: FilmFont
}

interface Extent {
  above: number
  below: number
}

/** Of a line box about its baseline. Browsers round the font's own height, and the room above it down, to whole pixels. */
function lineExtent({ fontSize }: Paint, font: FilmFont, lineSpacing: number): Extent {
  // With a font size of 40, a spacing of 5, and ascent and descent rounding to 35 and 5, the
  // height is 53. Half of the remaining 13 is floored to 6, so 41 lie above the baseline and 12
  // below. Whatever the rounding, both add up to the height.
  const height = fontSize * 1.2 + lineSpacing
  const ascent = Math.round(font.ascent * fontSize)
  const descent = Math.round(font.descent * fontSize)
  const above = ascent + Math.floor((height - ascent - descent) / 2)
  return { above, below: height - above }
}

/**
 * Stacks the lines from 0 downwards, still in design pixels; `placeText` scales and shifts them
 * afterwards.
 */
function placeLines(layout: TextLayout, fonts: TextFonts, emoji: readonly EmojiPicture[]) {
  const { paint, keyword = paint, lineSpacing } = layout
  const keywordFont = fonts.keyword ?? fonts.main
  const plain = lineExtent(paint, fonts.main, lineSpacing)
  const highlighted = lineExtent(keyword, keywordFont, lineSpacing)
  let height = 0
  const lines = layout.lines.map((runs) => {
    // Only lines that contain a highlighted run make room for the keyword's paint. The larger
    // value is taken above and below separately, so a mixed line can be taller than either extent
    // alone.
    const extents = runs.some((run) => run.keyword) ? [plain, highlighted] : [plain]
    const above = Math.max(...extents.map((extent) => extent.above))
    const baseline = height + above
    height = baseline + Math.max(...extents.map((extent) => extent.below))
    const painted = runs.flatMap(({ text, keyword: isKeyword }: SubtitleRun) =>
      separateEmoji(
        { text, paint: isKeyword ? keyword : paint, font: isKeyword ? keywordFont : fonts.main },
        emoji.filter((picture) => picture.keyword === isKeyword),
      ),
    )
    return { runs: painted, baseline }
  })
  return { lines, height }
}

export function placeText(
  layout: TextLayout,
  emoji: readonly EmojiPicture[],
  fonts: TextFonts,
  stage: Stage,
): PlacedText {
  const { scale, contentWidth, leftOffset, profile } = stage
  const { textAlign: align, verticalAlign, positionX, positionY, opacity, rotation } = layout.style
  // The box is measured in design pixels but its centre below in film pixels, so offsets from the
  // centre must be multiplied by `scale` before they are added.
  const width = (layout.box.widthPercent / 100) * DESIGN_WIDTH
  const height = (layout.box.heightPercent / 100) * DESIGN_HEIGHT
  const centre = {
    x: leftOffset + (contentWidth * positionX) / 100,
    y: (profile.height * positionY) / 100,
  }
  const text = placeLines(layout, fonts, emoji)
  // With a box 300 wide and a padding of 10, left gives -140 and right 140.
  const fromMiddle = { left: TEXT_BOX_PADDING_X - width / 2, center: 0, right: width / 2 - TEXT_BOX_PADDING_X }[align]
  // A text taller than its box runs over both edges when in the middle, but only over the far edge
  // when aligned to the top or bottom.
  const top = {
    top: TEXT_BOX_PADDING_Y - height / 2,
    middle: -text.height / 2,
    bottom: height / 2 - TEXT_BOX_PADDING_Y - text.height,
  }[verticalAlign]

  // Positions are given as if unturned; rotation is passed on for the script to apply about
  // `centre`. Bands come as fractions of the box, so a `left` of 0.5 falls on the centre. Their
  // radii are copied unscaled, and `bandsScript` multiplies them by `scale`.
  return {
    scale,
    letterSpacing: layout.letterSpacing * scale,
    opacity,
    rotation,
    centre,
    align,
    anchorX: centre.x + fromMiddle * scale,
    lines: text.lines.map(({ runs, baseline }) => ({ runs, baseline: centre.y + (top + baseline) * scale })),
    bands: layout.bands.map((band) => ({
      ...band,
      left: centre.x + (band.left - 0.5) * width * scale,
      top: centre.y + (band.top - 0.5) * height * scale,
      width: band.width * width * scale,
      height: band.height * height * scale,
    })),
  }
}
