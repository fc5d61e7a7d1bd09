import type { I18nKey } from '../i18n/translate'

export type RemixMode = 'pro' | 'easy'

export interface RemixModeOption {
  id: RemixMode
  labelKey: I18nKey
  descriptionKey: I18nKey
  recommended: boolean
}

export const REMIX_MODE_OPTIONS: readonly RemixModeOption[] = [
  { id: 'pro', labelKey: 'remixMode.proLabel', descriptionKey: 'dialog.modeChoice.pro.desc', recommended: true },
  { id: 'easy', labelKey: 'remixMode.easyLabel', descriptionKey: 'dialog.modeChoice.easy.desc', recommended: false },
]

/** Tasks made without a source video open without a choice of mode, and have no easy mix. */
export const PRO_ONLY_SOURCE_TYPE = 3
