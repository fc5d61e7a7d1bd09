import { useEffect } from 'react'
import { useLatest } from '../../ui/use-latest'
import type { Film } from '../engine/film'
import type { FilmPlayer } from '../engine/film-player'
import { EditLayer } from '../overlays/edit-layer'
import { TimelineLayers } from '../overlays/timeline-layers'
import { FilmStage } from '../stage/film-stage'
import { usePlayerValue } from '../stage/use-player'
import type { MixPreviewPanelProps } from './panel-props'

const NONE: never[] = []

interface TimelineViewProps extends MixPreviewPanelProps {
  player: FilmPlayer
  film: Film
  aspectRatio: number
}

export function TimelineView({ player, film, aspectRatio, ...props }: TimelineViewProps) {
  const isLoading = usePlayerValue(
    player,
    ({ segment, hasPicture, status }) => !!segment && !hasPicture && status !== 'ready' && status !== 'error',
  )
  const tellLoading = useLatest(props.onVideoLoadingChange)
  useEffect(() => {
    tellLoading.current?.(isLoading)
    return () => tellLoading.current?.(false)
  }, [isLoading, tellLoading])
  const overlays = {
    player,
    texts: props.timelineTextClips ?? NONE,
    stickers: props.timelineStickerClips ?? NONE,
    composites: props.timelineCompositeVideoClips ?? NONE,
    keywordPaint: props.subtitleKeywordPaint,
  }
  return (
    <FilmStage {...{ player, film, aspectRatio }} layers={<TimelineLayers {...overlays} />}>
      {(rect) => <EditLayer {...props} {...overlays} rect={rect} />}
    </FilmStage>
  )
}
