/*
 * Draws a text as buttons, one for each character with gaps between them, and reports where a cut
 * is wanted. The cuts belong to the parent, which passes them back in `cutGapOffsets`. Two layout
 * effects keep the rail in place: the first measures the view, from which the side margin follows,
 * and the second measures the characters and scrolls the one at `followTimeMs` to the middle. The
 * second has to run again after the first, since a new margin shifts the characters.
 */
import { Fragment, useLayoutEffect, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import { type RailChar, railScrollLeftForTime } from './rail-scroll'
import './script-split-rail.css'

export interface ScriptSplitRailProps {
  chars: readonly RailChar[]
  /** The character being spoken; -1 for none. */
  highlightIndex?: number
  followTimeMs?: number
  /**
   * An offset counts the characters before the cut: 2 lies between the second and the third, and
   * `chars.length` is the end.
   */
  cutGapOffsets: ReadonlySet<number>
  /**
   * Gets the offset of the gap that was clicked, or, for a character, of the gap behind it: the
   * character at index 0 reports 1.
   */
  onToggleGap: (offset: number) => void
  disabled?: boolean
  emptyText: string
  tip?: string
  testId?: string
}

const hasTimes = ({ beginMs, endMs }: RailChar): boolean => beginMs !== undefined && endMs !== undefined

/** The script of a shot as a time line: it can be cut between any two characters. */
export function ScriptSplitRail({
  chars,
  highlightIndex = -1,
  followTimeMs,
  cutGapOffsets,
  onToggleGap,
  disabled = false,
  emptyText,
  tip,
  testId = 'script-split-rail',
}: ScriptSplitRailProps) {
  const { t } = useI18n()
  const viewport = useRef<HTMLDivElement>(null)
  const [width, setWidth] = useState(0)
  useLayoutEffect(() => {
    if (!viewport.current) return
    const element = viewport.current
    const observer = new ResizeObserver(() => setWidth(element.clientWidth))
    // Measured here as well as in the observer, so that the margin is already right at the first
    // paint.
    setWidth(element.clientWidth)
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  // Half a view of padding on both sides lets the first and the last character reach the middle; a
  // width of 301 gives 150.
  const margin = Math.floor(width / 2)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new margin moves every character
  useLayoutEffect(() => {
    const element = viewport.current
    // A single character without both times is enough to leave the scroll position alone, because
    // a missing begin would count as 0 and send the rail to a wrong place.
    if (!element || followTimeMs === undefined || !chars.every(hasTimes)) return
    const centres = [...element.querySelectorAll<HTMLElement>('[data-rail-char]')].map(
      ({ offsetLeft, offsetWidth }) => offsetLeft + offsetWidth / 2,
    )
    // Centres and characters are paired by index, so they are only usable when the counts agree.
    if (centres.length !== chars.length) return
    element.scrollLeft = railScrollLeftForTime(chars, followTimeMs, centres, element.clientWidth)
  }, [chars, followTimeMs, margin])

  return (
    <div className="easy-mix-rail">
      {tip && <p className="easy-mix-rail__tip">{tip}</p>}
      <div ref={viewport} className="easy-mix-rail__view" data-testid={testId}>
        {chars.length === 0 && <p className="easy-mix-rail__empty">{emptyText}</p>}
        {chars.length > 0 && (
          <div className="easy-mix-rail__track" style={{ paddingInline: margin }}>
            {chars.map(({ char }, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a character is its place
              <Fragment key={index}>
                {index > 0 && (
                  <button
                    type="button"
                    className={classNames('easy-mix-rail__gap', cutGapOffsets.has(index) && 'is-cut')}
                    aria-label={cutGapOffsets.has(index) ? t('scriptSplit.removeCut', { index }) : undefined}
                    tabIndex={cutGapOffsets.has(index) ? 0 : -1}
                    disabled={disabled}
                    data-testid={`${testId}-gap-${index}`}
                    onClick={() => onToggleGap(index)}
                  >
                    {cutGapOffsets.has(index) && <span>{t('scriptSplit.cut')}</span>}
                  </button>
                )}
                <button
                  type="button"
                  className={classNames(
                    'easy-mix-rail__char',
                    index <= highlightIndex && 'is-played',
                    index === highlightIndex && 'is-current',
                    cutGapOffsets.has(index + 1) && 'is-cut-after',
                  )}
                  disabled={disabled}
                  data-rail-char
                  data-testid={`${testId}-char-${index}`}
                  onClick={() => onToggleGap(index + 1)}
                >
                  {char}
                </button>
              </Fragment>
            ))}
            <button
              type="button"
              className="easy-mix-rail__gap"
              tabIndex={-1}
              disabled={disabled}
              data-testid={`${testId}-gap-end`}
              onClick={() => onToggleGap(chars.length)}
            />
          </div>
        )}
      </div>
    </div>
  )
}
