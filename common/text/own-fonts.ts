/** Fonts that come with the application: families as documents name them, and their files in resources/fonts. */
export const OWN_FONT_FILES = {
  'WenYue XinQingNianTi': 'WenYue-XinQingNianTi-NC-W8.ttf',
  'WenYue HouXianDaiTi': 'WenYue-HouXianDaiTi-NC-W4-75.otf',
  HYYouRanTiJ: 'HYYouRanTiJ.ttf',
} as const
export type OwnFontFamily = keyof typeof OWN_FONT_FILES

export const ownFontFile = (family: string | undefined): string | undefined =>
  family !== undefined && Object.hasOwn(OWN_FONT_FILES, family) ? OWN_FONT_FILES[family as OwnFontFamily] : undefined
