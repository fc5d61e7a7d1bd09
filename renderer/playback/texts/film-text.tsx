/*
 * Draws one text clip of a film as a box placed by percentages, with coloured bands and, after
 * them, the letters. The clip goes through textSheet, whose result carries the box size, the
 * bands, the lines and the letter styles; Bands and Lines only turn that into elements. Beside
 * this, useFonts asks for the clip's font families and renders the text again once they have
 * loaded.
 */
import { Fragment, memo, useEffect, useMemo, useState } from 'react'
import type { VariantTextClip } from '../../../common/records/variant'
import { FILM_LANGUAGE } from '../../model/text/text-css'
import { findFont } from '../../ui/theme/font-catalog'
import { ensureBundledFont } from '../../ui/theme/load-fonts'
import { type TextSheet, textSheet } from './text-sheet'
import './film-text.css'

/**
 * One table serves both directions, since the words of textAlign and verticalAlign that mean
 * different things never share a name.
 */
const PLACE = {
  left: 'flex-start',
  top: 'flex-start',
  center: 'center',
  middle: 'center',
  right: 'flex-end',
  bottom: 'flex-end',
} as const

/** Fonts of the application load with the first text that is set in them. */
function useFonts({ style, keywordPaint }: VariantTextClip): void {
  const [, redraw] = useState(0)
  // Joined into one string because effects compare by value: a new clip object with the same
  // families doesn't start the loading again.
  const families = [style.fontFamily, keywordPaint?.fontFamily].filter(Boolean).join('|')
  useEffect(() => {
    // A promise can't be called off, so this flag keeps a late one from redrawing a text that has
    // left or has changed its fonts.
    let isGone = false
    const fonts = families.split('|').map((family) => ensureBundledFont(findFont(family)))
    void Promise.all(fonts).then(() => isGone || redraw((count) => count + 1))
    return () => {
      isGone = true
    }
  }, [families])
}

/** A text of a film, in a stage of the design frame's size. */
export const FilmText = memo(function FilmText({ clip }: { clip: VariantTextClip }) {
  useFonts(clip)
  // Depends on the identity of the clip, as memo does above: a clip that is changed in place keeps
  // its old sheet.
  const sheet = useMemo(() => textSheet(clip), [clip])
  const { positionX, positionY, textAlign, verticalAlign, rotation, easyMixSubtitle } = sheet.style
  return (
    <div
      className="film-text"
      lang={FILM_LANGUAGE}
      data-testid="mix-preview-subtitle"
      data-subtitle-clip-id={clip.id}
      data-easy-mix-subtitle={easyMixSubtitle || undefined}
      style={{
        left: `${positionX}%`,
        top: `${positionY}%`,
        width: sheet.width,
        height: sheet.height,
        transform: `translate(-50%, -50%) rotate(${rotation}deg)`,
        alignItems: PLACE[verticalAlign],
        justifyContent: PLACE[textAlign],
      }}
    >
      <Bands {...sheet} />
      <div className="film-text__letters" style={sheet.letters}>
        <Lines {...sheet} />
      </div>
    </div>
  )
})

/**
 * Places and sizes are fractions of the text's box, so a left of 0.25 becomes 25%, while the radii
 * are pixels.
 */
const Bands = ({ bands }: TextSheet) =>
  bands.map(({ left, top, width, height, color, opacity, radiusTop, radiusBottom }, index) => (
    <i
      // biome-ignore lint/suspicious/noArrayIndexKey: a band is its line
      key={index}
      className="film-text__band"
      data-testid="mix-preview-subtitle-background"
      data-band-index={index}
      style={{
        left: `${left * 100}%`,
        top: `${top * 100}%`,
        width: `${width * 100}%`,
        height: `${height * 100}%`,
        borderRadius: `${radiusTop}px ${radiusTop}px ${radiusBottom}px ${radiusBottom}px`,
        background: color,
        opacity,
      }}
    />
  ))

/**
 * Lines are parted by real newline characters, which show as breaks because the sheet sets
 * white-space to pre. The first line gets none before it.
 */
const Lines = ({ lines, keyword }: TextSheet) =>
  lines.map((runs, line) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a line is its place
    <Fragment key={line}>
      {line > 0 && '\n'}
      {runs.map((run, piece) =>
        run.keyword ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: a piece is its place
          <span key={piece} data-testid="subtitle-keyword" style={keyword}>
            {run.text}
          </span>
        ) : (
          run.text
        ),
      )}
    </Fragment>
  ))
