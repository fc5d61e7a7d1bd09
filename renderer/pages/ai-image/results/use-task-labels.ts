import type { ImageGenResult, ImageGenTask } from '../../../../common/records/image-gen'
import { useI18n } from '../../../i18n/locale'
import { DEFAULT_LOCALE, type I18nKey } from '../../../i18n/translate'
import { type AiImageCategory, CATEGORY_TITLES, sceneTypeKey } from '../codes'

const STATUS_KEYS: Record<number, I18nKey> = {
  0: 'aiImage.status.queued',
  1: 'aiImage.status.running',
  2: 'aiImage.status.done',
  3: 'aiImage.status.failed',
}

/** The backend names things in Chinese; other languages go by the codes. */
export function useTaskLabels() {
  const { locale, t } = useI18n()
  const given = (label: string | undefined) => (locale === DEFAULT_LOCALE ? label : '')
  const ofScene = (code: number | undefined) => {
    const key = sceneTypeKey(code)
    return key ? t(key) : ''
  }
  return {
    kind: ({ genTypeLabel, genType }: ImageGenTask) =>
      given(genTypeLabel) || t(CATEGORY_TITLES[genType as AiImageCategory] ?? 'nav.item.smart-slice'),
    status: ({ taskStatusLabel, taskStatus }: ImageGenTask) =>
      given(taskStatusLabel) || t(STATUS_KEYS[taskStatus] ?? 'aiImage.status.queued'),
    scene: ({ genType, sceneTypes }: ImageGenTask, { sceneTypeLabel, sceneType, index }: ImageGenResult) =>
      given(sceneTypeLabel) || ofScene(sceneType) || (genType === 2 ? ofScene(sceneTypes?.[index]) : ''),
  }
}
