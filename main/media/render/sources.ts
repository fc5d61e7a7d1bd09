// What a film is made of once every file is at hand. The graphs are built from this alone.

import type {
  VariantAudioClip,
  VariantBgmClip,
  VariantSegment,
  VariantStickerClip,
  VariantVideoClip,
} from '../../../common/records/variant'
import type { SegmentRead } from '../../../common/segment-timeline'
import type { SegmentLength } from './parts'
import type { PictureLook } from './picture-look'

export interface SegmentSource extends SegmentLength, PictureLook {
  file: string
  segment: VariantSegment
  speed: number
  /** Of its sound. */
  read: SegmentRead
  picture: {
    /** In seconds of the file. */
    start: number
    /** After so many frames of the film the last one is held. */
    frames: number
    /** The latest frame of the film at which the file still has a picture. */
    last: number
  }
  /** As shown; 0 when unknown. */
  width: number
  height: number
  hasAudio: boolean
}

export interface ClipSource<Clip> {
  file: string
  clip: Clip
}
export interface StickerSource extends ClipSource<VariantStickerClip> {
  /** Of a moving one: after this it begins again. */
  loopSeconds?: number
}
export interface PictureSource extends ClipSource<VariantVideoClip>, PictureLook {
  hasAudio: boolean
}

export interface RenderSources {
  segments: SegmentSource[]
  music: ClipSource<VariantBgmClip>[]
  voices: ClipSource<VariantAudioClip>[]
  stickers: StickerSource[]
  /** Picture-in-picture videos. */
  pictures: PictureSource[]
}
