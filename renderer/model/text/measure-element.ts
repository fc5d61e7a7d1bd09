// The one hidden element in which the web view lays out texts to be measured.
import type { CSSProperties } from 'react'
import { splitSubtitleKeywordRuns } from '../../../common/text/keywords'
import { TEXT_BOX_PADDING_X, TEXT_BOX_PADDING_Y } from '../../../common/text/measures'
import { type KeywordLayoutOptions, keywordStyleCss } from './keyword-highlight'
import { type AnyTextStyle, FILM_LANGUAGE, resolveMeasureStyle, TEXT_WRAP_STYLE, textCss } from './text-css'

let element: HTMLElement | undefined

/** Calls back whenever the page has new fonts; earlier measures may be wrong then. */
export function onFontsLoaded(listener: () => void): void {
  if (typeof document !== 'undefined') document.fonts.addEventListener('loadingdone', listener)
}

function setStyles(target: HTMLElement, styles: CSSProperties): void {
  for (const [property, value] of Object.entries(styles)) Reflect.set(target.style, property, String(value))
}

function makeElement(): HTMLElement {
  // Keeps the page's styles away from the text.
  const shield = document.createElement('div')
  shield.style.cssText =
    'all: initial; position: fixed; top: 0; left: -100000px; visibility: hidden; pointer-events: none'
  shield.setAttribute('aria-hidden', 'true')
  const made = document.createElement('div')
  made.lang = FILM_LANGUAGE
  setStyles(made, {
    ...TEXT_WRAP_STYLE,
    boxSizing: 'border-box',
    padding: `${TEXT_BOX_PADDING_Y}px ${TEXT_BOX_PADDING_X}px`,
  })
  shield.append(made)
  document.body.append(shield)
  return made
}

function keywordSpan(text: string, keywords: KeywordLayoutOptions) {
  const span = document.createElement('span')
  span.textContent = text
  setStyles(span, keywordStyleCss(keywords))
  return span
}

/** The element filled with the text, as wide as given or as the text; nothing outside a page. */
export function prepareMeasureElement(
  text: string,
  style: AnyTextStyle,
  widthPx?: number,
  keywords?: KeywordLayoutOptions,
): HTMLElement | undefined {
  if (typeof document === 'undefined' || !document.body) return undefined
  if (!element?.isConnected) element = makeElement()
  setStyles(element, {
    ...textCss(resolveMeasureStyle(style)),
    width: widthPx === undefined ? 'max-content' : `${widthPx}px`,
  })
  const runs = keywords ? splitSubtitleKeywordRuns(text, keywords.keywords) : []
  if (keywords && runs.some((run) => run.keyword))
    element.replaceChildren(...runs.map((run) => (run.keyword ? keywordSpan(run.text, keywords) : run.text)))
  else element.textContent = text || '\u200b'
  return element
}
