import type { StickerAsset, StickerCategory } from '../common/records/cloud'
import type { Answer } from '../common/records/compose'
import { record } from './member'

export const sticker = {
  categories: record<() => Answer<{ categories: StickerCategory[] }>>('sticker:categories'),
  assets:
    record<(query: { sourceCategoryId: number }) => Answer<{ stickers: StickerAsset[]; total: number }>>(
      'sticker:assets',
    ),
}
