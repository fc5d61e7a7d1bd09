// What a film is made of once every file is at hand. The graphs are built from this alone.

import type {
  VariantAudioClip,
  VariantBgmClip,
  VariantSegment,
  VariantStickerClip,
  VariantVideoClip,
} from '../../../common/records/variant'
import type { SegmentRead } from '../../../common/segment-timeline'
import type { Colours } from './colours'
import type { SegmentLength } from './parts'

export interface SegmentSource extends SegmentLength {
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
  colours: Colours
  /** Brings an HDR picture to SDR; absent for others. */
  toneMapping?: string
}

export interface ClipSource<Clip> {
  file: string
  clip: Clip
}
export interface PictureSource extends ClipSource<VariantVideoClip> {
  hasAudio: boolean
  colours: Colours
}

export interface RenderSources {
  segments: SegmentSource[]
  music: ClipSource<VariantBgmClip>[]
  voices: ClipSource<VariantAudioClip>[]
  stickers: ClipSource<VariantStickerClip>[]
  /** Picture-in-picture videos. */
  pictures: PictureSource[]
}

/** A speed that can't be played counts as the usual one. */
export const speedOf = (speed: number | undefined): number => (speed && speed > 0 && Number.isFinite(speed) ? speed : 1)
