/*
 * Lists stickers by category and paints their pictures when the storage asks for them. The routes
 * only hand out addresses that contain an id; the callback given to `share` turns that id back
 * into a sticker, so both sides must number alike.
 */
import type { StickerAsset, StickerCategory } from '../common/records/cloud'
import { missing } from './base/refusal'
import { type Family, members } from './base/routes'
import type { Service } from './base/service'
import { STICKERS } from './studio/stickers/catalogue'
import { paint } from './studio/stickers/paint'

/** The first figures of an id name the category, the last two the place in it. */
const idOf = (category: number, place: number) => category * 100 + place + 1
/**
 * Undoes idOf: category 2, place 4 gives 205, and 205 leads back to indexes 1 and 4. A category
 * has room for 99 stickers, since a hundredth would get 300. NaN finds nothing.
 */
const stickerOf = (id: number) => STICKERS[Math.floor(id / 100) - 1]?.stickers[(id % 100) - 1]

export function openStickers({ objects }: Service): void {
  objects.share('stickers', async (name, target) => {
    const sticker = stickerOf(Number(name))
    if (sticker) await paint(sticker.svg, target)
  })
}

export const stickers: Family = {
  'GET /api/sticker/categories': members(() =>
    STICKERS.map(({ name }, index): StickerCategory => ({ sourceCategoryId: index + 1, categoryName: name })),
  ),
  'GET /api/sticker/assets': members(({ service: { objects }, input }) => {
    // Ids of categories count from 1, hence the - 1 below.
    const category = input.id('sourceCategoryId')
    const group = STICKERS[category - 1]
    if (!group) throw missing('分类无效')
    const assets = group.stickers.map(({ title, description }, index): StickerAsset => {
      const url = objects.address(`shared/stickers/${idOf(category, index)}.png`)
      return { id: idOf(category, index), title, description, previewUrl: url, assetUrl: url, categoryName: group.name }
    })
    return { stickers: assets, total: assets.length }
  }),
}
