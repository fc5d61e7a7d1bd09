import { memo } from 'react'
import type { FrameRate } from '../../../common/records/mix-project'
import { framesToTicks, pixelsToTicks, ticksToFrames, ticksToPixels } from '../../model/document/time'
import { RULER_HEIGHT } from '../state/viewport'
import { rulerLabel, rulerSteps } from './ruler'

interface RulerScaleProps {
  left: number
  right: number
  pixelsPerSecond: number
  /** As two numbers: a command may make a new record of an equal rate. */
  numerator: number
  denominator: number
}

/** The lines and figures of the part in view. They scroll with the rows, since they lie in the same content. */
export const RulerScale = memo(function RulerScale({ left, right, pixelsPerSecond, ...rate }: RulerScaleProps) {
  const frameRate: FrameRate = rate
  const { majorFrames, minorFrames, frameLabels, subSecondLabels } = rulerSteps(pixelsPerSecond, frameRate)
  const before = ticksToFrames(pixelsToTicks(left, pixelsPerSecond), frameRate)
  let [minor, major] = ['', '']
  const labels: { frame: number; x: number; text: string }[] = []
  for (let frame = Math.floor(before / majorFrames) * majorFrames; ; frame += minorFrames) {
    const tick = framesToTicks(frame, frameRate)
    const x = Math.round(ticksToPixels(tick, pixelsPerSecond))
    if (x > right) break
    if (frame % majorFrames !== 0) {
      minor += `M${x - left + 0.5} ${RULER_HEIGHT}v-4`
      continue
    }
    major += `M${x - left + 0.5} ${RULER_HEIGHT}v-9`
    labels.push({ frame, x, text: rulerLabel(frame, tick, frameRate, frameLabels, subSecondLabels) })
  }
  return (
    <>
      <svg
        className="timeline-ruler__lines"
        aria-hidden="true"
        style={{ left }}
        width={right - left}
        height={RULER_HEIGHT}
      >
        <path d={minor} />
        <path className="is-major" d={major} />
      </svg>
      {labels.map(({ frame, x, text }) => (
        <span key={frame} className="timeline-ruler__label num" style={{ left: x + 5 }}>
          {text}
        </span>
      ))}
    </>
  )
})
