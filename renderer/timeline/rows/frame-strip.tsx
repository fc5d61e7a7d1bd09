import { useLayoutEffect, useRef } from 'react'
import { drawStills, type StillStrip } from './draw-stills'
import { drawAsLoaded } from './pictures'

/** The frames of one clip that is drawn by itself, such as one that is being dragged. */
export function FrameStrip(strip: StillStrip) {
  const { clip, from, to, height, pixelsPerSecond } = strip
  const canvas = useRef<HTMLCanvasElement>(null)
  useLayoutEffect(() => {
    const element = canvas.current
    const context = element?.getContext('2d')
    if (!element || !context) return
    element.width = Math.ceil((to - from) * devicePixelRatio)
    element.height = Math.ceil(height * devicePixelRatio)
    context.scale(devicePixelRatio, devicePixelRatio)
    return drawAsLoaded(() => drawStills(context, { clip, from, to, height, pixelsPerSecond }, -from, 0))
  }, [clip, from, to, height, pixelsPerSecond])
  return <canvas ref={canvas} className="timeline-clip__frames" style={{ left: from, width: to - from, height }} />
}
