/*
 * Draws the title bar of the preview card and, when it is draggable, makes the whole bar the
 * handle. A press on the children is stopped before it reaches the header, so a button among them
 * can be used without starting a drag.
 */
import type { CSSProperties, PointerEvent, ReactNode } from 'react'
import { classNames } from '../../../ui/kit/class-names'
import './preview-card-header.css'

interface PreviewCardHeaderProps {
  title: string
  style?: CSSProperties
  className?: string
  children?: ReactNode
  draggable?: boolean
  dragging?: boolean
  /**
   * Attached only while `draggable` is true; given without it, the handler is ignored.
   */
  onDragPointerDown?: (event: PointerEvent<HTMLElement>) => void
}

export function PreviewCardHeader(props: PreviewCardHeaderProps) {
  const { title, style, className, children, draggable = false, dragging = false, onDragPointerDown } = props
  return (
    <header
      className={classNames(
        'mix-preview-header mix-card-header-bar',
        className,
        draggable && 'is-draggable',
        dragging && 'is-dragging',
      )}
      style={style}
      data-testid="mix-preview-header"
      data-draggable={draggable}
      onPointerDown={draggable ? onDragPointerDown : undefined}
    >
      <h2 className="mix-preview-header__title cut" title={title}>
        {title}
      </h2>
      {children && (
        <div className="mix-preview-header__actions" onPointerDown={(event) => event.stopPropagation()}>
          {children}
        </div>
      )}
    </header>
  )
}
