import { useI18n } from '../../i18n/locale'
import type { I18nKey } from '../../i18n/translate'
import { ComingSoon } from '../coming-soon'

export interface AiImagePageProps {
  /** 1 hot cover, 2 product set, 3 detail page, 4 image replace. */
  initialCategory?: 1 | 2 | 3 | 4
  titleKey?: I18nKey
}

const TITLES = {
  1: 'nav.item.image-hot-cover',
  2: 'nav.item.image-product-set',
  3: 'nav.item.image-detail-page',
  4: 'nav.item.image-replace',
} as const

export function AiImagePage({ initialCategory = 1, titleKey = TITLES[initialCategory] }: AiImagePageProps) {
  const { t } = useI18n()
  return <ComingSoon title={t(titleKey)} purpose="comingSoon.image" />
}
