import type { CSSProperties } from 'react'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import { type Box, distance, type Handle, handlePoint, type Point, placeHandles, pointerAngleDegrees } from './geometry'
import { type GestureOptions, useOverlayGesture } from './use-overlay-gesture'
import './overlay-box.css'

export interface OverlayBoxProps extends GestureOptions {
  kind: 'text' | 'sticker' | 'video'
  label: string
  isSelected: boolean
  onSelect: () => void
  handles: readonly Handle[]
  stage: { width: number; height: number }
  /** For styles and tests. */
  data: Record<`data-${string}`, string | boolean>
}

const CURSORS: Record<Handle, string> = {
  nw: 'nwse-resize',
  se: 'nwse-resize',
  ne: 'nesw-resize',
  sw: 'nesw-resize',
  w: 'ew-resize',
  e: 'ew-resize',
  rotate: 'grab',
}

/** Something on the picture that can be taken; once selected it has handles. */
export function OverlayBox({ kind, label, isSelected, onSelect, handles, stage, data, ...gesture }: OverlayBoxProps) {
  const { box } = gesture
  const grip = useOverlayGesture(gesture)
  const body = grip('move')
  return (
    <>
      {/* biome-ignore lint/a11y/useSemanticElements: a button may not hold what this box lies over, nor be turned */}
      <div
        role="button"
        tabIndex={0}
        aria-label={label}
        aria-pressed={isSelected}
        className={classNames('overlay-box', `overlay-box--${kind}`, isSelected && 'is-selected')}
        style={{
          left: box.x,
          top: box.y,
          width: box.width,
          height: box.height,
          transform: `translate(-50%, -50%) rotate(${box.rotation}deg)`,
        }}
        {...data}
        {...body}
        onPointerDown={(event) => {
          if (event.button === 0 && !isSelected) onSelect()
          body.onPointerDown(event)
        }}
        onKeyDown={(event) => {
          if (event.key === 'Enter' && !isSelected) {
            event.preventDefault()
            onSelect()
          } else if (isSelected) body.onKeyDown(event)
        }}
      />
      {isSelected && <Handles {...{ kind, box, handles, stage, grip }} />}
    </>
  )
}

interface HandlesProps extends Pick<OverlayBoxProps, 'kind' | 'box' | 'handles' | 'stage'> {
  grip: ReturnType<typeof useOverlayGesture>
}

function Handles({ kind, box, handles, stage, grip }: HandlesProps) {
  const { t } = useI18n()
  const places = placeHandles(box, handles, stage)
  const labelOf = (corner: Handle) => {
    if (corner === 'rotate')
      return t(kind === 'sticker' ? 'previewPanel.rotateHandleAria' : 'previewPanel.rotateHandle')
    return t(kind === 'text' ? 'previewPanel.resizeTextBox' : 'previewPanel.resizeHandle', { corner })
  }
  return (
    <>
      <Stem box={box} knob={places.rotate} />
      {handles.map((handle) => (
        <button
          key={handle}
          type="button"
          className={classNames(
            'overlay-handle',
            `overlay-handle--${kind}`,
            handle === 'rotate' && 'overlay-handle--knob',
          )}
          style={{ left: places[handle]?.x, top: places[handle]?.y, cursor: cursorOf(handle, box) }}
          aria-label={labelOf(handle)}
          title={handle === 'rotate' ? t('previewPanel.rotateHandle') : undefined}
          {...{ [`data-${kind === 'video' ? 'video-frame' : kind}-handle`]: handle }}
          {...grip(handle)}
        />
      ))}
    </>
  )
}

/** Shows which box a knob belongs to. */
function Stem({ box, knob }: { box: Box; knob?: Point }) {
  if (!knob) return null
  const upper = handlePoint(box, 'rotate')
  const lower = { x: 2 * box.x - upper.x, y: 2 * box.y - upper.y }
  const edge = distance(knob, upper) <= distance(knob, lower) ? upper : lower
  const turned = pointerAngleDegrees(edge, knob)
  return (
    <i
      className="overlay-stem"
      style={{ left: edge.x, top: edge.y, width: distance(edge, knob), transform: `rotate(${turned}deg)` }}
    />
  )
}

const TURNED_CURSORS = ['ew-resize', 'nwse-resize', 'ns-resize', 'nesw-resize']

/** Points where the handle of a turned box really goes. */
function cursorOf(handle: Handle, { rotation }: Box): CSSProperties['cursor'] {
  const own = TURNED_CURSORS.indexOf(CURSORS[handle])
  if (own < 0) return CURSORS[handle]
  return TURNED_CURSORS[(((own + Math.round(rotation / 45)) % 4) + 4) % 4]
}
