import type { CSSProperties, KeyboardEvent, ReactNode } from 'react'
import { isPress } from '../kit/is-press'
import type { LayoutNode } from './layout-node'

type ById<Value> = Readonly<Record<string, Value | undefined>>

export interface InteractiveOverride {
  style?: CSSProperties
  onClick?: (event: { stopPropagation: () => void }) => void
}

export interface EditableText {
  initialValue: string
  onChange: (text: string) => void
  placeholder?: string
}

export interface SlotOverride {
  render: (node: LayoutNode, style: CSSProperties) => ReactNode
}

/** How a page changes single nodes of its tree; every map is keyed by node id. */
export interface LayoutOverrides {
  interactive?: ById<InteractiveOverride>
  textOverrides?: ById<ReactNode>
  inputValues?: ById<string>
  onInputChange?: (id: string, text: string) => void
  childInjections?: ById<LayoutNode[]>
  styleOverrides?: ById<CSSProperties>
  editableTexts?: ById<EditableText>
  slotOverrides?: ById<SlotOverride>
}

export const overrideOf = <Value>(map: ById<Value> | undefined, node: LayoutNode | undefined): Value | undefined =>
  node?.id === undefined ? undefined : map?.[node.id]

/** What an element with a click handler needs so that the keyboard can use it too. */
export function pressable(onClick: InteractiveOverride['onClick']) {
  if (!onClick) return undefined
  return {
    onClick,
    role: 'button',
    tabIndex: 0,
    onKeyDown: (event: KeyboardEvent) => {
      if (!isPress(event)) return
      event.preventDefault()
      onClick(event)
    },
  }
}
