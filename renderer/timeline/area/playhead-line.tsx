// Both lines move past React, with every picture of the preview or of the pointer.
import { type RefObject, useLayoutEffect, useRef } from 'react'
import { formatTimecode, ticksToPixels } from '../../model/document/time'
import { type Editor, useEditorView } from '../state/editor'

interface LineProps {
  editor: Editor
  pixelsPerSecond: number
}

/** Keeps an element at the playhead's place. */
export function useAtPlayhead<Element extends HTMLElement>({
  editor,
  pixelsPerSecond,
}: LineProps): RefObject<Element | null> {
  const element = useRef<Element>(null)
  useLayoutEffect(() => {
    const follow = () => {
      if (!element.current) return
      element.current.style.transform = `translateX(${ticksToPixels(editor.playhead.tick, pixelsPerSecond)}px)`
    }
    follow()
    return editor.playhead.subscribe(follow)
  }, [editor, pixelsPerSecond])
  return element
}

export const PlayheadLine = (props: LineProps) => (
  <div ref={useAtPlayhead<HTMLDivElement>(props)} className="timeline-area__playhead" />
)

/** A look at another time, without going there. */
export function AxisLine({ editor, pixelsPerSecond }: LineProps) {
  const isOn = useEditorView(editor, (view) => view.hasPreviewAxis)
  const line = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const area = editor.viewport.area
    if (!isOn || !area) return
    const follow = (event: globalThis.PointerEvent) => {
      const { tick } = editor.viewport.placeOf(event.clientX, event.clientY)
      if (!line.current) return
      line.current.hidden = tick < 0
      line.current.style.transform = `translateX(${ticksToPixels(tick, pixelsPerSecond)}px)`
      const label = line.current.firstElementChild
      if (label) label.textContent = formatTimecode(tick, true, editor.project.frameRate).slice(3)
    }
    const hide = () => {
      if (line.current) line.current.hidden = true
    }
    area.addEventListener('pointermove', follow)
    area.addEventListener('pointerleave', hide)
    return () => {
      area.removeEventListener('pointermove', follow)
      area.removeEventListener('pointerleave', hide)
    }
  }, [editor, isOn, pixelsPerSecond])
  return isOn ? (
    <div ref={line} className="timeline-area__axis" hidden>
      <b className="num" />
    </div>
  ) : null
}
