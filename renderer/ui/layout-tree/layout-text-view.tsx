/*
 * Draws a text node, either as a plain element or as one the user can edit in place. textBox works
 * out position and letter style, LayoutTextView lays the overrides over them, and EditableTextView
 * takes over when the page supplies an editable text. There the browser owns the content during
 * typing: edits go out through onChange, and the page's value is written back only after the field
 * has lost focus.
 */
import { type CSSProperties, useContext, useLayoutEffect, useReducer, useRef } from 'react'
import { type DesignScale, DesignScaleContext } from '../design-scale'
import { applyNavStretch, nodePositionStyle, scaleBox } from './box-style'
import type { LayoutNode } from './layout-node'
import { type EditableText, type LayoutOverrides, overrideOf, pressable } from './overrides'
import { nodeTextStyle } from './text-style'

/** A text this close to the middle of its button, in design units, was meant to stand in the middle. */
const CENTRED_WITHIN = 4

interface TextViewProps {
  node: LayoutNode
  parent?: LayoutNode
  className?: string
  overrides: LayoutOverrides
}

/**
 * Each axis is judged alone by comparing middles: x 30.1 with width 40 in a button of 100 gives
 * 50.1 against 50, close enough. A parent whose name lacks "button", or one without a size,
 * centres nothing.
 */
function centringIn(node: LayoutNode, parent: LayoutNode | undefined) {
  const { x = 0, y = 0, width = 0, height = 0 } = node
  const { width: parentWidth = 0, height: parentHeight = 0 } = parent ?? {}
  if (!parent?.name?.toLowerCase().includes('button')) return { across: false, down: false }
  return {
    across: parentWidth > 0 && Math.abs(x + width / 2 - parentWidth / 2) < CENTRED_WITHIN,
    down: parentHeight > 0 && Math.abs(y + height / 2 - parentHeight / 2) < CENTRED_WITHIN,
  }
}

function textBox(node: LayoutNode, parent: LayoutNode | undefined, scale: DesignScale) {
  const { across, down } = centringIn(node, parent)
  // Only the position is taken from the box, since the fill of a text is its letter colour and not
  // a background.
  const position = nodePositionStyle(node)
  if (!across && !down)
    return { centred: false, style: applyNavStretch(scaleBox({ ...position, ...nodeTextStyle(node) }, scale), scale) }
  // One centred axis is enough to get here; the other keeps its scaled offset.
  const { x = 0, y = 0, width = 0, height = 0 } = node
  const box: CSSProperties = {
    ...position,
    left: across ? ((parent?.width ?? 0) * scale.sx - width) / 2 : x * scale.sx,
    top: down ? ((parent?.height ?? 0) * scale.sy - height) / 2 : y * scale.sy,
    width: width * scale.sx,
    height: height * scale.sy,
  }
  return { centred: true, style: applyNavStretch({ ...box, ...nodeTextStyle(node) }, scale) }
}

export function LayoutTextView({ node, parent, className, overrides }: TextViewProps) {
  const { centred, style } = textBox(node, parent, useContext(DesignScaleContext))
  // An empty string counts as a text, so an override can blank a node; only null and undefined
  // fall through to the design.
  const text = overrideOf(overrides.textOverrides, node) ?? node.characters ?? node.content
  const interactive = overrideOf(overrides.interactive, node)
  const editable = overrideOf(overrides.editableTexts, node)
  const parentColor = overrideOf(overrides.interactive, parent)?.style?.color
  // The order of the spreads decides. A line break in the text needs pre-line, which replaces the
  // nowrap of single-line boxes. The parent's colour beats the text's own style override, and only
  // the text's interactive style can beat that.
  const shared = {
    className,
    'data-tresk-id': node.id,
    'data-tresk-name': node.name,
    'data-tresk-type': 'TEXT',
    'data-centered': centred ? 'true' : undefined,
    style: {
      ...style,
      ...(typeof text === 'string' && text.includes('\n') && { whiteSpace: 'pre-line', wordBreak: 'break-word' }),
      ...overrideOf(overrides.styleOverrides, node),
      ...(parentColor && { color: parentColor }),
      ...interactive?.style,
    } as CSSProperties,
  }
  // An editable text shows initialValue instead of `text`, and gets no click handler.
  if (editable) return <EditableTextView {...shared} editable={editable} />
  return (
    <div {...shared} {...pressable(interactive?.onClick)} data-nav-target={node.navTarget}>
      {text}
    </div>
  )
}

interface EditableTextViewProps {
  style: CSSProperties
  className?: string
  editable: EditableText
}

/** With the line breaks that the user sees. An emptied element keeps one, which would hide the placeholder. */
function visibleText(element: HTMLElement): string {
  // biome-ignore lint/performance/useDomNodeTextContent: textContent has no line breaks
  if (element.innerText === '\n') element.replaceChildren()
  // biome-ignore lint/performance/useDomNodeTextContent: as above
  return element.innerText
}

/** The page's text is written into the element only while nobody types in it. */
function EditableTextView({ editable, style, ...rest }: EditableTextViewProps) {
  const { initialValue, onChange, placeholder = '' } = editable
  const element = useRef<HTMLDivElement>(null)
  // The last text written by the page, not what the user typed.
  const written = useRef<string>(undefined)
  // A ref, so that a keystroke causes no render by itself.
  const typing = useRef(false)
  const [, drawAgain] = useReducer((count: number) => count + 1, 0)

  // Without a dependency list this runs after every render, because the end of typing changes a
  // ref and no prop. The comparison with `written` avoids needless writes, and writing during
  // typing would throw the caret out of place.
  useLayoutEffect(() => {
    if (!element.current || typing.current || written.current === initialValue) return
    // biome-ignore lint/performance/useDomNodeTextContent: turns line breaks into lines
    element.current.innerText = initialValue
    written.current = initialValue
  })

  // React is given no children here, so a render leaves the typed content alone.
  return (
    // biome-ignore lint/a11y/useSemanticElements: the design's own text box, which grows and breaks lines like its neighbours
    <div
      {...rest}
      ref={element}
      style={{ whiteSpace: 'pre-wrap', ...style, outline: 'none', cursor: 'text' }}
      role="textbox"
      aria-multiline="true"
      aria-label={placeholder || undefined}
      aria-placeholder={placeholder}
      tabIndex={0}
      // Pasted text takes the look of the cell.
      contentEditable="plaintext-only"
      suppressContentEditableWarning
      data-editable="true"
      data-placeholder={placeholder}
      onInput={(event) => {
        // Set before onChange, so that a render caused by the call already finds the field in use.
        typing.current = true
        onChange(visibleText(event.currentTarget))
      }}
      onBlur={(event) => {
        typing.current = false
        onChange(visibleText(event.currentTarget))
        // The page may have nothing new to draw after blur, yet a value held back during typing
        // still has to be written. This forces the render that does it.
        drawAgain()
      }}
    />
  )
}
