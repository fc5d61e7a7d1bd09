import type { TextStyle } from '../../../../common/records/mix-project'
import type { PreviewVariant } from '../../../../common/records/variant'
import { defaultTextStyle } from '../../../model/document/clip-defaults'

/** A variant as players and the render know it, with what its user can still change or wants to read. */
export interface EasyMixVariant extends PreviewVariant {
  voiceName: string
  /** Of all its voices. */
  voiceSpeed: number
  bgmName?: string
}

export const EASY_MIX_SUBTITLE_STYLE: Readonly<TextStyle> = {
  ...defaultTextStyle(75),
  fontFamily: 'WenYue XinQingNianTi',
  letterSpacing: 0,
  strokeWidth: 1,
  shadow: true,
  shadowColor: '#000000',
  shadowOpacity: 0.65,
  shadowBlur: 18,
  shadowDistance: 4,
  shadowAngle: -45,
  easyMixSubtitle: true,
}
