import { type PointerEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { formatTimecode, snapTicksToFrame, ticksToSeconds } from '../../model/document/time'
import { TIMELINE_LEFT_INSET } from '../../model/document/timeline-layout'
import { type Editor, useEditorView } from '../state/editor'
import { seek } from '../state/seek'
import { LiveChip } from './marks'
import { useAtPlayhead } from './playhead-line'
import { RulerScale } from './ruler-scale'
import { useEveryFrame } from './use-every-frame'
import './ruler-bar.css'

/** The time of the playhead, over the heads. */
function Timecode({ editor }: { editor: Editor }) {
  const element = useRef<HTMLSpanElement>(null)
  const rate = useEditorView(editor, (view) => view.state.project.frameRate)
  useLayoutEffect(() => {
    const follow = () => {
      if (element.current) element.current.textContent = formatTimecode(editor.playhead.tick, true, rate)
    }
    follow()
    return editor.playhead.subscribe(follow)
  }, [editor, rate])
  return <span ref={element} className="timeline-ruler__time num" />
}

/** Sets the playhead, and takes it along as long as the button is held. */
function useScrubbing(editor: Editor) {
  const [x, setX] = useState<number>()
  const seekTo = (clientX: number) => {
    const { tick } = editor.viewport.placeOf(clientX, 0)
    seek(editor, snapTicksToFrame(Math.max(0, tick), editor.project.frameRate))
  }
  useEveryFrame(x !== undefined, () => {
    if (x !== undefined && editor.viewport.scrollAtEdge(x)) seekTo(x)
  })
  const end = () => {
    editor.isScrubbing = false
    setX(undefined)
  }
  return {
    onPointerDown: (event: PointerEvent) => {
      if (event.button !== 0) return
      event.currentTarget.setPointerCapture(event.pointerId)
      editor.isScrubbing = true
      editor.surroundings.page.onInteractStart?.()
      setX(event.clientX)
      seekTo(event.clientX)
    },
    onPointerMove: (event: PointerEvent) => {
      if (!editor.isScrubbing) return
      setX(event.clientX)
      seekTo(event.clientX)
    },
    onPointerUp: end,
    onLostPointerCapture: end,
  }
}

export function Ruler({ editor, width }: { editor: Editor; width: number }) {
  const { t } = useI18n()
  const pixelsPerSecond = useEditorView(editor, (view) => view.state.pixelsPerSecond)
  const { left, right } = useEditorView(editor, (view) => view.part)
  const { numerator, denominator } = useEditorView(editor, (view) => view.state.project.frameRate)
  const knob = useAtPlayhead<HTMLDivElement>({ editor, pixelsPerSecond })
  useEffect(() => {
    const tell = () => {
      if (knob.current) knob.current.ariaValueNow = ticksToSeconds(editor.playhead.tick).toFixed(2)
    }
    tell()
    return editor.playhead.subscribe(tell)
  }, [editor, knob])
  return (
    <>
      <div className="timeline-ruler__corner">
        <Timecode editor={editor} />
      </div>
      <div className="timeline-ruler" style={{ minWidth: width }} {...useScrubbing(editor)}>
        <div className="timeline-ruler__content" style={{ left: TIMELINE_LEFT_INSET }}>
          <RulerScale {...{ left, right, pixelsPerSecond, numerator, denominator }} />
          <div
            ref={knob}
            className="timeline-ruler__playhead"
            role="slider"
            tabIndex={0}
            aria-label={t('timeline.playheadAria')}
            aria-valuenow={0}
            aria-valuemin={0}
          />
          <LiveChip editor={editor} pixelsPerSecond={pixelsPerSecond} />
        </div>
      </div>
    </>
  )
}
