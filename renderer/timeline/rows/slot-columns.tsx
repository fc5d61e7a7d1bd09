import { useEffect, useRef } from 'react'
import { clipEnd, slotsOf, storyboardSlotAt } from '../../model/document/lookup'
import { ticksToPixels } from '../../model/document/time'
import { type Editor, useEditorView } from '../state/editor'

interface SlotColumnsProps {
  editor: Editor
  left: number
  right: number
  pixelsPerSecond: number
}

/** Slots are columns through all rows; the one under the playhead is lighter. */
export function SlotColumns({ editor, left, right, pixelsPerSecond }: SlotColumnsProps) {
  const slots = useEditorView(editor, (view) => slotsOf(view.live?.shown ?? view.state.project))
  const here = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const follow = () => {
      const slot = storyboardSlotAt(editor.project, editor.playhead.tick)
      const style = here.current?.style
      if (!style) return
      style.left = `${ticksToPixels(slot?.timelineStart ?? 0, pixelsPerSecond)}px`
      style.width = `${ticksToPixels(slot?.timelineDuration ?? 0, pixelsPerSecond)}px`
    }
    follow()
    return editor.playhead.subscribe(follow)
  })
  const ends = slots.map((slot) => ticksToPixels(clipEnd(slot), pixelsPerSecond)).filter((x) => x >= left && x <= right)
  const lines = ends.map((x) => `${Math.round(x) - 1}px`)
  return (
    <>
      <div ref={here} className="timeline-area__here" />
      {lines.map((x) => (
        <i key={x} className="timeline-area__slot-line" style={{ left: x }} />
      ))}
    </>
  )
}
