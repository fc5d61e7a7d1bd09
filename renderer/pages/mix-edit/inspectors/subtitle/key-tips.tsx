import { Info } from 'lucide-react'
import { useI18n } from '../../../../i18n/locale'
import type { I18nKey } from '../../../../i18n/translate'
import { Button } from '../../../../ui/kit/button'
import { Popover } from '../../../../ui/kit/popover'

const SUBTITLE_KEY_TIPS: readonly (readonly [label: I18nKey, keys: string])[] = [
  ['subtitlePanel.tip.splitSentence', 'Enter'],
  ['subtitlePanel.tip.newline', 'Shift Enter'],
  ['subtitlePanel.tip.switchInput', 'Tab'],
  ['subtitlePanel.tip.deleteSegment', 'Shift Backspace'],
  ['subtitlePanel.tip.mergeUp', 'Backspace'],
  ['subtitlePanel.tip.deleteEmptySegment', 'Backspace'],
]

export function KeyTips() {
  const { t } = useI18n()
  return (
    <Popover
      align="end"
      label={t('subtitlePanel.ops')}
      className="subtitle-tips"
      data-testid="mix-subtitle-shortcut-list"
      trigger={
        <Button variant="ghost" size="sm" data-testid="mix-subtitle-shortcut-tips">
          <Info className="i i-14" />
          {t('subtitlePanel.ops')}
        </Button>
      }
    >
      {SUBTITLE_KEY_TIPS.map(([label, keys]) => (
        <p key={label}>
          {t(label)}
          <span>
            {keys.split(' ').map((key) => (
              <kbd key={key}>{key}</kbd>
            ))}
          </span>
        </p>
      ))}
    </Popover>
  )
}
