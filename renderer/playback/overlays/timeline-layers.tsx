// What lies over the timeline's picture, drawn as in the film.
import { useMemo, useSyncExternalStore } from 'react'
import type { StickerStyle } from '../../../common/records/mix-project'
import type { KeywordPaint } from '../../../common/records/variant'
import { defaultStickerStyle } from '../../model/document/clip-defaults'
import { placeOnVideo } from '../../model/variants/composite-text'
import type { FilmPlayer } from '../engine/film-player'
import type { PlaybackStickerClip, PlaybackTextClip, PlaybackVideoClip } from '../playback-snapshot'
import { type FilmSticker, FilmStickers } from '../stage/film-stickers'
import { useStagedClips } from '../stage/use-player'
import { FilmText } from '../texts/film-text'
import { fontsVersion, layoutTimelineText, subscribeFonts, videoBelow } from './timeline-texts'

export interface TimelineLayersProps {
  player: FilmPlayer
  texts: readonly PlaybackTextClip[]
  stickers: readonly PlaybackStickerClip[]
  composites: readonly PlaybackVideoClip[]
  keywordPaint?: KeywordPaint
}

export const isShownText = ({ text, active, textHidden, style }: PlaybackTextClip): boolean =>
  active && !textHidden && !style?.hidden && text.trim() !== ''

/** A sticker of the composite group is carried along by the video below it. */
export function placedSticker(clip: PlaybackStickerClip, composites: readonly PlaybackVideoClip[]): FilmSticker {
  const style: StickerStyle = { ...defaultStickerStyle(), ...clip.style }
  if (!clip.composite) return { ...clip, style }
  const video = videoBelow(composites, clip.timelineStart)
  const widthPercent = (style.widthPercent * video.scale) / 100
  return { ...clip, style: { ...placeOnVideo(style, video), widthPercent } }
}

export function TimelineLayers({ player, texts, stickers, composites, keywordPaint }: TimelineLayersProps) {
  useSyncExternalStore(subscribeFonts, fontsVersion)
  const placed = useMemo(() => stickers.map((clip) => placedSticker(clip, composites)), [stickers, composites])
  const shown = useMemo(() => texts.filter(isShownText), [texts])
  return (
    <>
      <FilmStickers player={player} clips={placed} />
      {useStagedClips(player, shown, 0).map(({ clip }) => (
        <FilmText key={clip.id} clip={layoutTimelineText(clip, keywordPaint, composites)} />
      ))}
    </>
  )
}
