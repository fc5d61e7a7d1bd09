/*
 * Builds icon components from bare path data. A shared factory wraps the shapes in an svg of 24 by
 * 24 units with round, unfilled strokes in the current text colour, and spreads the caller's props
 * last so that they replace these defaults. Shapes that need a filled area turn fill on and stroke
 * off for themselves. One icon is filled throughout and therefore brings its own svg.
 */
import type { ComponentProps, ReactNode } from 'react'

// What the icon set lacks, drawn on its grid. Used like its icons: <SplitIcon className="i" />.

const icon = (paths: ReactNode) => (props: ComponentProps<'svg'>) => (
  <svg
    width="24"
    height="24"
    viewBox="0 0 24 24"
    fill="none"
    stroke="currentColor"
    strokeWidth="1.5"
    strokeLinecap="round"
    strokeLinejoin="round"
    aria-hidden="true"
    {...props}
  >
    {paths}
  </svg>
)

/**
 * Two triangles face each other: their tips stand at x 11 and x 13, which leaves a gap of 2 units
 * around the centre.
 */
export const TransitionIcon = icon(<path d="M3 5.5v13l8-6.5zM21 5.5v13l-8-6.5z" />)

export const SoundIcon = icon(
  <>
    <circle cx="12" cy="12" r="9.5" />
    <path d="M8.5 10v4M12 7.5v9M15.5 10v4" />
  </>,
)

/**
 * The line at x 12 is the cut; the open halves end at x 8 and x 16, 4 units from it on either
 * side.
 */
export const SplitIcon = icon(<path d="M12 3v18M8 6H3v12h5M16 6h5v12h-5" />)

/**
 * The dashed half is the left one, from x 3 to 8. It needs a path of its own because a dash
 * pattern applies to a whole path.
 */
export const TrimLeftIcon = icon(
  <>
    <path d="M12 3v18M16 6h5v12h-5" />
    <path d="M8 6H3v12h5" strokeDasharray="2.5 3" />
  </>,
)

export const TrimRightIcon = icon(
  <>
    <path d="M12 3v18M8 6H3v12h5" />
    <path d="M16 6h5v12h-5" strokeDasharray="2.5 3" />
  </>,
)

/**
 * The last stroke, from 3,3 to 21,21, crosses the letter out.
 */
export const TextOffIcon = icon(<path d="M12 13v7M12 4v3M9 4h10a1 1 0 0 1 1 1v2M4 7V5.5M9 20h6M3 3l18 18" />)

export const PreviewAxisIcon = icon(<path d="M12 9v12M8.5 3h7v3.5L12 9.5 8.5 6.5zM3 15h4M17 15h4" />)

/**
 * One element can stand in several icons, since React elements are never changed after they are
 * made.
 */
const FRAME = <rect x="3" y="4" width="18" height="16" rx="2.5" />

/** The four places of the preview. */
export const PreviewLeftIcon = icon(
  <>
    {FRAME}
    <path d="M8.5 4v16" />
  </>,
)

/**
 * The block spans x 4 to 20 and y 5 to 12, inside the frame's edges at 3 and 4. The frame comes
 * after it so that its outline lies on top.
 */
export const PreviewTopIcon = icon(
  <>
    <path d="M4 5h16v7H4z" fill="currentColor" stroke="none" />
    {FRAME}
  </>,
)

export const PreviewRightIcon = icon(
  <>
    <path d="M14 5h6v14h-6z" fill="currentColor" stroke="none" />
    {FRAME}
  </>,
)

export const PreviewFloatIcon = icon(
  <>
    <path d="M10 6H5.5A2.5 2.5 0 0 0 3 8.5v9A2.5 2.5 0 0 0 5.5 20h11a2.5 2.5 0 0 0 2.5-2.5V15" />
    <rect x="12.5" y="3.5" width="8.5" height="8" rx="2" fill="currentColor" />
  </>,
)

/**
 * Size sets both sides, but a width or height passed along replaces it, because the remaining
 * props are spread last.
 */
export const WechatIcon = ({ size = 20, ...rest }: ComponentProps<'svg'> & { size?: number }) => (
  <svg width={size} height={size} viewBox="0 0 24 24" fill="currentColor" aria-hidden="true" {...rest}>
    <path d="M9 4C4.9 4 1.6 6.7 1.6 10.1c0 1.9 1 3.5 2.7 4.7l-.7 2 2.4-1.2c.9.3 1.9.4 3 .4h.6a5 5 0 0 1-.2-1.5c0-3.2 3-5.7 6.8-5.7h.5C15.9 6 12.8 4 9 4ZM6.5 7.4a1 1 0 1 1 0 2 1 1 0 0 1 0-2Zm5 0a1 1 0 1 1 0 2 1 1 0 0 1 0-2Zm4.7 2.4c-3.3 0-5.9 2.2-5.9 4.8s2.6 4.8 5.9 4.8c.8 0 1.6-.1 2.3-.4l1.9 1-.5-1.6c1.4-.9 2.3-2.3 2.3-3.8 0-2.6-2.7-4.8-6-4.8Zm-2 2.5a.8.8 0 1 1 0 1.6.8.8 0 0 1 0-1.6Zm4 0a.8.8 0 1 1 0 1.6.8.8 0 0 1 0-1.6Z" />
  </svg>
)

/** A text's background: one box around all of it, or along each line. */
export const BackgroundBoxIcon = icon(
  <>
    <rect x="3" y="4" width="18" height="16" rx="3" fill="currentColor" stroke="none" opacity=".42" />
    <path d="M6.5 9.5h11M8.5 14.5h7" />
  </>,
)

export const BackgroundLinesIcon = icon(
  <>
    <path
      d="M5 4h14a2 2 0 0 1 2 2v4a2 2 0 0 1-2 2h-1v6a2 2 0 0 1-2 2H8a2 2 0 0 1-2-2v-6H5a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2z"
      fill="currentColor"
      stroke="none"
      opacity=".42"
    />
    <path d="M6.5 8h11M9 16h6" />
  </>,
)
