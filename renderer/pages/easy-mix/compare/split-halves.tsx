import type { ReactNode } from 'react'
import { useI18n } from '../../../i18n/locale'
import { SplitSegmentPlayer } from '../../../playback/stills/split-segment-player'
import './split-halves.css'

/**
 * Shots begin with a picture of the video, but at whole milliseconds, rounded down: at 3433 ms the one that begins at
 * 3433.3 is not there yet.
 */
const PICTURE_EDGE_MS = 5

type Side = 'left' | 'right'

interface SplitHalvesProps {
  videoUrl: string
  startMs: number
  endMs: number
  splitTimeMs: number
  spriteUrl: string
  indexJson: string
  /** The one that plays. */
  half?: Side
  onHalfChange: (half: Side | undefined) => void
  onTime: (half: Side, timeMs: number) => void
  /** The script, on which the cut can be moved. */
  children: ReactNode
}

/** What the two shots will be after the cut. */
export function SplitHalves({ half, onHalfChange, onTime, children, ...video }: SplitHalvesProps) {
  const { startMs, endMs, splitTimeMs, videoUrl, spriteUrl, indexJson } = video
  const { t } = useI18n()
  const player = (side: Side, label: string, from: number, to: number) => (
    <SplitSegmentPlayer
      {...{ label, videoUrl, spriteUrl, indexJson }}
      startMs={from + PICTURE_EDGE_MS}
      endMs={to + PICTURE_EDGE_MS}
      showTransport={false}
      forcePaused={half !== undefined && half !== side}
      onPlayingChange={(playing) => {
        if (playing) onHalfChange(side)
        else if (half === side) onHalfChange(undefined)
      }}
      onTimeUpdate={(timeMs) => {
        if (half === side) onTime(side, timeMs)
      }}
    />
  )
  return (
    <div className="easy-mix-halves" data-testid="voiceover-preview-dual">
      <div className="easy-mix-halves__players">
        {player('left', t('easyMixCompare.firstHalf'), startMs, splitTimeMs)}
        {player('right', t('easyMixCompare.secondHalf'), splitTimeMs, endMs)}
      </div>
      {children}
    </div>
  )
}
