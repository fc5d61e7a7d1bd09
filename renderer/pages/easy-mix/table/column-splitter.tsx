/*
 * Draws a vertical separator that resizes a column by dragging or with the arrow keys. It stores
 * no width: both ways limit the wished width and report it, and the parent has to pass the new one
 * back.
 */
import type { KeyboardEvent, PointerEvent } from 'react'
import { useI18n } from '../../../i18n/locale'
import { startPointerDrag } from '../../../ui/kit/pointer-drag'
import './column-splitter.css'

const KEY_STEP = 16

interface ColumnSplitterProps {
  label: string
  /** Pixels from the left edge of the box around it; without it the splitter stands in the flow. */
  left?: number
  width: number
  min: number
  max: number
  /** True when dragging to the left widens what is resized. */
  grows?: 'left' | 'right'
  onResize: (width: number) => void
  'data-testid'?: string
}

export function ColumnSplitter({
  label,
  left,
  width,
  min,
  max,
  grows = 'right',
  onResize,
  ...rest
}: ColumnSplitterProps) {
  const { t } = useI18n()
  // With grows set to left, a width of 300 dragged 20 pixels to the left becomes 320.
  const direction = grows === 'right' ? 1 : -1
  // min wins over a smaller max: 160 and 100 leave 160 as the one possible width.
  const resize = (wished: number) => onResize(Math.min(Math.max(min, max), Math.max(min, wished)))
  const drag = (press: PointerEvent<HTMLElement>) => {
    if (press.button !== 0) return
    document.body.classList.add('is-column-resizing')
    startPointerDrag(press, {
      // width is the one from the render of the press, so across must be the whole distance since
      // then, not the latest step.
      onMove: (across) => resize(width + direction * across),
      onEnd: () => document.body.classList.remove('is-column-resizing'),
    })
  }
  const stepByKey = (event: KeyboardEvent) => {
    const step = { ArrowLeft: -KEY_STEP, ArrowRight: KEY_STEP }[event.key]
    if (!step) return
    event.preventDefault()
    resize(width + direction * step)
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a rule can't be dragged
    <div
      className="easy-mix-splitter"
      role="separator"
      aria-orientation="vertical"
      aria-label={label}
      aria-valuenow={Math.round(width)}
      aria-valuemin={min}
      aria-valuemax={Math.max(min, max)}
      tabIndex={0}
      title={t('easyMix.resizeDrag')}
      style={left === undefined ? undefined : { position: 'absolute', left }}
      data-testid={rest['data-testid']}
      onPointerDown={drag}
      onKeyDown={stepByKey}
    />
  )
}
