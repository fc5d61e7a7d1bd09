/*
 * Derives the CSS of a text from its design node: font, weight, line height, colour and alignment.
 * nodeTextStyle gathers the results of the helpers and leaves out most properties the design does
 * not give, so spreading the result over another style keeps what is already there.
 */
import type { CSSProperties } from 'react'
import type { LayoutNode } from './layout-node'
import { fillPaint } from './paint'

const CHINESE_STACK = "'Noto Sans SC', 'PingFang SC', 'Microsoft YaHei', system-ui, sans-serif"
const STACKS: Partial<Record<string, string>> = {
  Inter: "'Inter', 'Noto Sans SC', system-ui, sans-serif",
  'Sarasa Gothic SC': "'Sarasa Gothic SC', 'Noto Sans SC', system-ui, sans-serif",
  Bahnschrift: "'Bahnschrift', system-ui, sans-serif",
}

/**
 * Family names must match exactly; an unknown or missing one gets the Chinese stack.
 */
export const fontStackFor = (family = '') => STACKS[family] ?? CHINESE_STACK

/**
 * The first match wins, so SemiBold has to stand before Bold, whose pattern matches it too. The
 * patterns are case-sensitive.
 */
const WEIGHTS: readonly [RegExp, number][] = [
  [/SemiBold|Semibold/, 600],
  [/Bold/, 700],
  [/Medium/, 500],
  [/Light/, 300],
]

export const fontWeightFromStyle = (style = '') => WEIGHTS.find(([name]) => name.test(style))?.[1]

/** A box hardly higher than its letters holds one line. */
const isSingleLine = ({ fontSize, height = 0 }: LayoutNode) =>
  fontSize !== undefined && fontSize > 0 && height > 1 && height <= 1.6 * fontSize

/**
 * Given pixel values come first; a zero or another unit falls through to the font size. At size
 * 14, a box of 20 counts as one line and yields 20px, a box of 40 yields 17px. Without a font size
 * there is no line height.
 */
function lineHeightOf(node: LayoutNode): string | undefined {
  const { lineHeightPx, lineHeight, fontSize, height } = node
  if (lineHeightPx) return `${lineHeightPx}px`
  if (lineHeight?.unit === 'PIXELS' && lineHeight.value) return `${lineHeight.value}px`
  if (!fontSize) return undefined
  return `${isSingleLine(node) ? height : Math.floor(1.25 * fontSize)}px`
}

// In a flex box the text is an item of its own, so it needs both ways of being placed across.
function alignment({ textAlignHorizontal, textAlignVertical }: LayoutNode): CSSProperties {
  const across = { CENTER: 'center', RIGHT: 'right' }[textAlignHorizontal ?? ''] as 'center' | 'right' | undefined
  const alignItems = { CENTER: 'center', BOTTOM: 'flex-end' }[textAlignVertical ?? '']
  return {
    ...(across && { textAlign: across }),
    ...(alignItems && { display: 'flex', alignItems }),
    ...(across && alignItems && { justifyContent: across }),
  }
}

export function nodeTextStyle(node: LayoutNode): CSSProperties {
  const { fontName, fontSize, letterSpacing, fills } = node
  const lineHeight = lineHeightOf(node)
  // A numeric weight beats the one read from the style name.
  const fontWeight = node.fontWeight ?? fontWeightFromStyle(fontName?.style)
  // Only a solid first fill colours the letters. A letter spacing of 0 is dropped like a missing
  // one.
  return {
    ...(fontSize !== undefined && { fontSize }),
    ...(lineHeight && { lineHeight }),
    ...(isSingleLine(node) && { whiteSpace: 'nowrap' }),
    ...(letterSpacing && { letterSpacing }),
    ...(fontWeight && { fontWeight }),
    ...(fontName && { fontFamily: fontStackFor(fontName.family) }),
    ...(fontName?.style?.includes('Italic') && { fontStyle: 'italic' }),
    ...(fills?.[0]?.type === 'SOLID' && { color: fillPaint(fills) }),
    ...alignment(node),
  }
}
