import type { MixClipKind, StickerStyle, TextStyle } from '../../../common/records/mix-project'
import { NEW_TEXT_STYLE } from '../../../common/text/style'

export const SLOT_COLOR = '#6f4c80'
export const VIDEO_CLIP_COLOR = '#62524f'
export const VOICE_CLIP_COLOR = '#173450'
export const MUSIC_CLIP_COLOR = '#0d527b'
export const SUBTITLE_CLIP_COLOR = '#454173'
/** Texts that belong to no slot: free ones and those of the composite group. */
export const TEXT_CLIP_COLOR = '#b24c64'
export const STICKER_CLIP_COLOR = '#d69329'

export const CLIP_COLORS: Partial<Record<MixClipKind, string>> = {
  video: VIDEO_CLIP_COLOR,
  voice: VOICE_CLIP_COLOR,
  audio: MUSIC_CLIP_COLOR,
  text: SUBTITLE_CLIP_COLOR,
  sticker: STICKER_CLIP_COLOR,
}

export const FREE_TEXT_POSITION_Y = 50

export const defaultStickerStyle = (): StickerStyle => ({
  positionX: 50,
  positionY: 50,
  widthPercent: 30,
  rotation: 0,
  opacity: 1,
})

export const defaultTextStyle = (positionY = NEW_TEXT_STYLE.positionY): TextStyle => ({ ...NEW_TEXT_STYLE, positionY })
