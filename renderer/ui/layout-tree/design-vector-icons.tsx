import type { ComponentType, CSSProperties, ReactNode } from 'react'

export interface DesignVectorIconProps {
  width: number
  height: number
  /** Offset inside the node's box. */
  x?: number
  y?: number
  style?: CSSProperties
}
export type DesignVectorIcon = ComponentType<DesignVectorIconProps>

interface VectorSvgFrameProps extends DesignVectorIconProps {
  viewBox: string
  children: ReactNode
}

export function VectorSvgFrame({ width, height, x = 0, y = 0, viewBox, style, children }: VectorSvgFrameProps) {
  return (
    <svg
      width={width}
      height={height}
      viewBox={viewBox}
      style={{ position: 'absolute', left: x, top: y, overflow: 'visible', ...style }}
      aria-hidden="true"
    >
      {children}
    </svg>
  )
}

/** An outline one unit wide; half of it lies outside the path's own bounds. */
const outline =
  (across: number, down: number, path: string, color: string): DesignVectorIcon =>
  (props) => (
    <VectorSvgFrame {...props} viewBox={`-0.5 -0.5 ${across + 1} ${down + 1}`}>
      <path d={path} fill="none" stroke={color} strokeWidth="1" strokeOpacity="1" />
    </VectorSvgFrame>
  )

const GREY = '#9ca3af'
const TRAY = '#d0d0d8'

/** By the id of the vector node in the page designs. */
export const DESIGN_VECTOR_ICONS: Readonly<Partial<Record<string, DesignVectorIcon>>> = {
  // Assistant: head and shoulders, stem of the info mark, knowledge base, its arrow.
  '5:52': outline(13.75, 8.25, 'M0 8.25V6.9C0 3.1 3.1 0 6.88 0s6.87 3.1 6.87 6.9v1.35', '#3b82f6'),
  '6:193': outline(0, 3, 'M0 0v3', GREY),
  '5:60': outline(10, 10, 'M0 0h10v10H0z', GREY),
  '6:197': outline(4, 2, 'M0 0l2 2 2-2', GREY),
  // Script table: arrow of a header button, plus of the add button.
  '8:18': outline(3, 6, 'M0 0l3 3-3 3', GREY),
  '5:176': outline(8, 8, 'M4 0v8M0 4h8', GREY),
  '6:433': outline(8, 8, 'M0 0l8 8M8 0L0 8', GREY),
  // Empty inbox: the open top of a tray and its lower part.
  '15:3757': outline(40, 14, 'M0 14L8 0h24l8 14', TRAY),
  '15:3758': outline(24, 12, 'M0 0h5l2 4h10l2-4h5v12H0z', TRAY),
}
