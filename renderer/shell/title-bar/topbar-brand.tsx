import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import { Logo } from '../../ui/kit/logo'

export interface TopbarBrandProps {
  className?: string
  /** Makes it a button. */
  onHome?: () => void
}

export function TopbarBrand({ className, onHome }: TopbarBrandProps) {
  const { t } = useI18n()
  const name = t('app.softwareName')
  const mark = (
    <>
      <Logo width={20} height={20} />
      {name}
    </>
  )
  return (
    <div className={classNames('brand', className)} data-testid="topbar-brand">
      {onHome ? (
        <button type="button" title={name} data-testid="topbar-brand-home" onClick={onHome}>
          {mark}
        </button>
      ) : (
        mark
      )}
    </div>
  )
}
