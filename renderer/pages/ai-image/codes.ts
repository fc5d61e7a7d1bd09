// What the backend knows by number.
import type { I18nKey } from '../../i18n/translate'

/** 1 hot cover, 2 product set, 3 detail page, 4 image replacement. */
export type AiImageCategory = 1 | 2 | 3 | 4

export const AI_IMAGE_MODEL_TYPE = 2

export const CATEGORY_TITLES = {
  1: 'nav.item.image-hot-cover',
  2: 'nav.item.image-product-set',
  3: 'nav.item.image-detail-page',
  4: 'nav.item.image-replace',
} as const satisfies Record<AiImageCategory, I18nKey>

/** With the pixels of the small outline that shows the shape. */
export const AI_IMAGE_SIZES = [
  { label: '1:1', ratio: '1 / 1', outline: { width: 13, height: 13 } },
  { label: '3:4', ratio: '3 / 4', outline: { width: 11, height: 14 } },
  { label: '9:16', ratio: '9 / 16', outline: { width: 9, height: 16 } },
] as const

export const MAX_SCENE_TYPES = 5
export const AI_IMAGE_SCENE_TYPES = {
  1: 'aiImage.scene.plain',
  2: 'aiImage.scene.lead',
  3: 'aiImage.scene.detail',
  4: 'aiImage.scene.points',
  5: 'aiImage.scene.use',
  6: 'aiImage.scene.angles',
  7: 'aiImage.scene.effects',
  8: 'aiImage.scene.rivals',
  9: 'aiImage.scene.structure',
} as const satisfies Record<number, I18nKey>
export const sceneTypeKey = (code: number | undefined): I18nKey | undefined =>
  (AI_IMAGE_SCENE_TYPES as Record<number, I18nKey>)[code ?? 0]

/** By their codes; the first ones have a button of their own. */
export const AI_IMAGE_LANGUAGES = [
  'aiImage.language.simplified',
  'aiImage.language.traditional',
  'aiImage.language.english',
  'aiImage.language.thai',
  'aiImage.language.russian',
  'aiImage.language.japanese',
  'aiImage.language.korean',
  'aiImage.language.german',
  'aiImage.language.french',
  'aiImage.language.spanish',
] as const satisfies readonly I18nKey[]

export const AI_IMAGE_COLOR_SCHEMES = [
  { label: 'aiImage.colors.default', colors: ['#000000', '#ffffff', '#666666', '#f5f5f5'] },
  { label: 'aiImage.colors.lavender', colors: ['#a78bfa', '#8b5cf6', '#5b21b6', '#ede9fe'] },
  { label: 'aiImage.colors.ocean', colors: ['#0ea5e9', '#68b5dd', '#0369a1', '#e0f2fe'] },
  { label: 'aiImage.colors.sunset', colors: ['#f97316', '#ea580c', '#dc2626', '#fef3c7'] },
  { label: 'aiImage.colors.forest', colors: ['#059669', '#047857', '#065f46', '#ecfdf5'] },
  { label: 'aiImage.colors.blackWhite', colors: ['#000000', '#ffffff', '#666666', '#f5f5f5'] },
  { label: 'aiImage.colors.rose', colors: ['#f472b6', '#ec4899', '#9d174d', '#fce7f3'] },
  { label: 'aiImage.colors.gold', colors: ['#f59e0b', '#d97706', '#b45309', '#fffbeb'] },
  { label: 'aiImage.colors.midnight', colors: ['#1e293b', '#0f172a', '#020617', '#f1f5f9'] },
] as const satisfies readonly { label: I18nKey; colors: readonly string[] }[]

/** Languages and colours below this code are shown at once, the others behind "more". */
export const PRIMARY_CODES = 5

export const HOT_COVER_GROUP_COUNTS = [1, 2, 3, 4, 5] as const
export const DETAIL_PAGE_COUNTS = [1, 6, 7, 8, 9, 10] as const
