// One generated variant in seconds: what players play and the render makes into a film.
import type { ClipTransition, StickerStyle, TextStyle, VideoAdjust, VideoTransform } from './mix-project'

/** Geometry in pixels of the 540x960 frame, y downwards. */
export interface TextShadowLayer {
  color: string
  opacity: number
  cssColor: string
  offsetX: number
  offsetY: number
  blurRadius: number
}

/** The highlight of keyword characters, resolved from a `KeywordStyle`. */
export interface KeywordPaint {
  color: string
  bold: boolean
  italic: boolean
  underline: boolean
  fontFamily?: string
  strokeWidthPx: number
  strokeColor: string
  /** 0 means the text's own size. */
  fontSize: number
  shadow?: TextShadowLayer | null
}

export interface VariantSegment {
  materialId: string
  url: string
  /** By which the user knows the material; so for the other clips that have one. */
  name?: string
  storyboardClipId: string
  durationSeconds: number
  sourceStart: number
  playbackSpeed: number
  speed?: number
  sourceDuration?: number
  /** How long the last frame is held at the end. */
  freezeSeconds?: number
  sourceTotalSeconds?: number
  muted: boolean
  volume: number
  videoAdjust?: VideoAdjust
  videoTransform?: VideoTransform
  thumbnailUrl?: string
  previewSpriteUrl?: string
  spriteIndexJson?: string
  spriteSheetUrls?: string[]
  transition?: ClipTransition
  timelineStart: number
  transitionSeconds: number
}

/** An emoji as the page draws it, since films have no fonts in colour. Lengths are parts of the font size. */
export interface EmojiPicture {
  text: string
  /** Whether it is drawn so among highlighted characters, or among the others. */
  keyword: boolean
  /** A PNG as a data address. */
  url: string
  /** How far the next letter stands, without letter spacing. */
  advance: number
  /** Of the picture, from where the emoji begins on its baseline. */
  left: number
  top: number
  width: number
  height: number
}

export interface VariantTextClip {
  id: string
  text: string
  timelineStart: number
  timelineDuration: number
  style: TextStyle
  box: { widthPercent: number; heightPercent: number }
  noDubbing?: boolean
  /** Line breaks and widths as the page measured them with the real font. */
  lines?: string[]
  lineWidths?: number[]
  keywords?: number[]
  keywordPaint?: KeywordPaint
  /** Of each emoji in the text that the page draws in colours of its own. */
  emoji?: EmojiPicture[]
}

export interface VariantStickerClip {
  id: string
  url: string
  previewUrl?: string
  timelineStart: number
  timelineDuration: number
  style: StickerStyle
}

export interface VariantVideoClip {
  id: string
  materialId?: string
  url: string
  name?: string
  previewUrl?: string
  timelineStart: number
  timelineDuration: number
  sourceStart: number
  sourceDuration: number
  speed?: number
  muted: boolean
  volume: number
  videoAdjust?: VideoAdjust
  videoTransform?: VideoTransform
}

export interface VariantAudioClip {
  materialId: string
  url: string
  startSeconds: number
  durationSeconds: number
  sourceStart: number
  speed: number
  volume: number
  fadeOutSeconds?: number
}

/** Of music clips that carry no volume, on the scale from 0 to 100. */
export const DEFAULT_BGM_VOLUME = 50

export interface VariantBgmClip {
  materialId: string
  file: string
  name?: string
  timelineStart: number
  timelineDuration: number
  sourceStart: number
  sourceDuration: number
  muted: boolean
  volume: number
  speed: number
  loop?: boolean
}

export interface VariantCombination {
  videoIndexes: number[]
  voiceIndexes: number[]
  bgmIndex: number
}

/** The part of a variant that goes to the renderer. */
export interface ExportVariant {
  id: string
  index: number
  name?: string
  durationSeconds: number
  segments: VariantSegment[]
  textClips: VariantTextClip[]
  stickerClips?: VariantStickerClip[]
  compositeVideoClips?: VariantVideoClip[]
  audioClips?: VariantAudioClip[]
  bgmClips?: VariantBgmClip[]
}

export interface PreviewVariant extends ExportVariant {
  combination: VariantCombination
  coverUrl?: string
  sourceSegments?: VariantSegment[]
}
