import type { CSSProperties } from 'react'
import type { KeywordStyle } from '../../../../../common/records/mix-project'
import { splitGraphemes } from '../../../../../common/text/keywords'
import { findFont } from '../../../../ui/theme/font-catalog'
import type { SubtitleSegment } from './subtitle-segments'

interface KeywordSegmentProps {
  segment: SubtitleSegment
  /** Its place in the shot, from 1. */
  index: number
  keywordStyle: KeywordStyle
  onToggle: (grapheme: number) => void
}

const looksLike = ({ color, bold, italic, underline, fontFamily }: KeywordStyle): CSSProperties => ({
  color,
  fontWeight: bold ? 600 : 400,
  fontStyle: italic ? 'italic' : undefined,
  textDecoration: underline ? 'underline' : undefined,
  fontFamily: fontFamily && findFont(fontFamily).cssFamily,
})

/** One subtitle as letters; a click highlights one or takes its mark away. */
export function KeywordSegment({ segment, index, keywordStyle, onToggle }: KeywordSegmentProps) {
  const marked = new Set(segment.keywords)
  return (
    <div className="subtitle-letters" data-testid={`mix-subtitle-chars-${index}`}>
      {splitGraphemes(segment.text).map((grapheme, place) => {
        const isBlank = grapheme.trim() === ''
        const isKeyword = marked.has(place)
        return (
          <button
            // biome-ignore lint/suspicious/noArrayIndexKey: letters have no name but their place
            key={place}
            type="button"
            disabled={isBlank}
            className={isKeyword ? 'is-keyword' : undefined}
            style={isKeyword ? looksLike(keywordStyle) : undefined}
            aria-pressed={isKeyword}
            data-keyword={isKeyword}
            data-testid={`mix-subtitle-char-${index}-${place}`}
            onClick={() => onToggle(place)}
          >
            {isBlank ? '\u00a0' : grapheme}
          </button>
        )
      })}
    </div>
  )
}
