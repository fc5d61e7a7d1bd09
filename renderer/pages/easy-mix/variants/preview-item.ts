import type { PreviewVariant } from '../../../../common/records/variant'

export interface EasyMixPreviewItem {
  id: string
  index: number
  durationSeconds: number
  coverUrl?: string
  variant: PreviewVariant
}
