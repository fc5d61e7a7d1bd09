import { ChevronDown } from 'lucide-react'
import type { TaskShot } from '../../../../../common/records/remix'
import { useI18n } from '../../../../i18n/locale'
import { Checkbox } from '../../../../ui/kit/choices'
import { classNames } from '../../../../ui/kit/class-names'
import { Popover } from '../../../../ui/kit/popover'
import './shot-picker.css'

interface ShotPickerProps {
  shots: readonly TaskShot[]
  chosen: readonly string[]
  onChange: (shotIds: string[]) => void
  disabled?: boolean
  /** For a shot without any. */
  emptyText: string
  className?: string
  'data-testid'?: string
}

const textOf = ({ rewriteTexts, scriptText }: TaskShot): string =>
  rewriteTexts.find((line) => line.trim()) ?? scriptText.trim()

export function ShotPicker({ shots, chosen, onChange, disabled, emptyText, className, ...rest }: ShotPickerProps) {
  const { t } = useI18n()
  const all = shots.map(({ shotId }) => shotId)
  const picked = all.filter((shotId) => chosen.includes(shotId))
  const hasAll = picked.length === all.length
  const summary = () => {
    if (!all.length) return '—'
    if (hasAll) return t('batchRewrite.allShots', { count: all.length })
    if (!picked.length) return t('batchRewrite.pickShots')
    return t('batchRewrite.shotsSelected', { selected: picked.length, total: all.length })
  }
  return (
    <Popover
      label={t('batchRewrite.pickShotsLabel')}
      className="shot-picker scroll"
      data-testid={rest['data-testid'] && `${rest['data-testid']}-menu`}
      trigger={
        <button
          type="button"
          className={classNames('ui-select__trigger', className)}
          disabled={disabled || !all.length}
          aria-label={`${t('batchRewrite.pickShotsLabel')} ${summary()}`}
          data-testid={rest['data-testid'] && `${rest['data-testid']}-select`}
        >
          <span className="cut">{summary()}</span>
          <ChevronDown className="i i-14" />
        </button>
      }
    >
      <Checkbox checked={hasAll || (picked.length > 0 && 'mixed')} onCheckedChange={() => onChange(hasAll ? [] : all)}>
        {t('common.selectAll')}
      </Checkbox>
      {shots.map((shot) => (
        <Checkbox
          key={shot.shotId}
          checked={picked.includes(shot.shotId)}
          onCheckedChange={(isPicked) =>
            onChange(all.filter((id) => (id === shot.shotId ? isPicked : picked.includes(id))))
          }
        >
          <span className="shot-picker__name">{t('batchRewrite.shotIndex', { index: shot.sort })}</span>
          <span className="shot-picker__text cut">{textOf(shot) || emptyText}</span>
        </Checkbox>
      ))}
    </Popover>
  )
}
