/*
 * Replaces a drawn text box with a controlled HTML input. The first child supplies the
 * placeholder, the accessible name, the letter style and the left padding; the value comes from
 * inputValues, and typing only reports back through onInputChange.
 */
import { useContext } from 'react'
import { DesignScaleContext } from '../design-scale'
import { scaledBoxStyle } from './box-style'
import type { LayoutNode } from './layout-node'
import { type LayoutOverrides, overrideOf } from './overrides'
import { nodeTextStyle } from './text-style'

/** The design's text box becomes a real one; its first text is the placeholder. */
export function LayoutInputView({ node, overrides }: { node: LayoutNode; overrides: LayoutOverrides }) {
  const box = scaledBoxStyle(node, useContext(DesignScaleContext))
  // Without children the empty object leaves each label field undefined, and the fallbacks below
  // apply.
  const label = node.children?.[0] ?? {}
  const { color, fontSize, fontFamily, fontWeight } = nodeTextStyle(label)
  // The value falls back to an empty string, which keeps React in control: typed text stays only
  // once the page returns it.
  return (
    <input
      type="text"
      data-tresk-id={node.id}
      data-tresk-name={node.name}
      data-tresk-type="INPUT"
      data-control="input"
      aria-label={label.characters}
      placeholder={label.characters ?? ''}
      value={overrideOf(overrides.inputValues, node) ?? ''}
      onChange={(event) => overrides.onInputChange?.(node.id ?? '', event.target.value)}
      style={{
        ...box,
        border: 'none',
        outline: 'none',
        boxShadow: 'none',
        padding: `0 12px 0 ${label.x ?? 12}px`,
        margin: 0,
        lineHeight: `${node.height ?? 32}px`,
        color,
        fontSize,
        fontFamily,
        fontWeight,
      }}
    />
  )
}
