import { memo } from 'react'
import type { MixClip } from '../../../common/records/mix-project'
import { waveformDrawing } from './waveform'

interface AudioWaveformProps {
  clip: MixClip
  clipWidth: number
  pixelsPerSecond: number
}

/** Every edit makes new clip records; most of them sound as before. */
const looksSame = (a: AudioWaveformProps, b: AudioWaveformProps): boolean =>
  a.clipWidth === b.clipWidth &&
  a.pixelsPerSecond === b.pixelsPerSecond &&
  a.clip.speed === b.clip.speed &&
  a.clip.sourceStart === b.clip.sourceStart &&
  a.clip.sourceTotalDuration === b.clip.sourceTotalDuration

/** Fills its lane, which clips what lies outside. */
export const AudioWaveform = memo(function AudioWaveform({ clip, clipWidth, pixelsPerSecond }: AudioWaveformProps) {
  const { width, offset, path } = waveformDrawing(clip, clipWidth, pixelsPerSecond)
  return (
    <svg
      aria-hidden="true"
      width={width}
      height="100%"
      viewBox={`0 0 ${width} 100`}
      preserveAspectRatio="none"
      style={{ display: 'block', transform: `translateX(${-offset}px)` }}
    >
      <path d={path} fill="currentColor" />
    </svg>
  )
}, looksSame)
