import type { MaterialPayload } from '../../../../common/material'
import type { StickerAsset } from '../../../../common/records/cloud'
import { translate } from '../../../i18n/translate'
import { DEFAULT_STICKER_SECONDS } from '../../../model/document/time'

export const stickerPreviewUrl = ({ previewUrl, assetUrl }: StickerAsset): string => previewUrl || assetUrl || ''
export const stickerAssetUrl = ({ previewUrl, assetUrl }: StickerAsset): string => assetUrl || previewUrl || ''

export function stickerToMaterialPayload(asset: StickerAsset): MaterialPayload {
  const name = translate('stickerPanel.sticker')
  return {
    kind: 'sticker',
    id: String(asset.id),
    name: asset.title || name,
    meta: asset.categoryName || name,
    cover: stickerPreviewUrl(asset),
    file: stickerAssetUrl(asset),
    preview: stickerPreviewUrl(asset),
    durationSec: DEFAULT_STICKER_SECONDS,
  }
}
