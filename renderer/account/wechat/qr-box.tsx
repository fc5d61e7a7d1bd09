import { CloudOff } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { classNames } from '../../ui/kit/class-names'
import './qr-box.css'

/** The square that holds a QR code, or what there is to say instead. */
export function QrBox({ className, ...rest }: ComponentProps<'div'>) {
  return <div {...rest} className={classNames('qr-box', className)} />
}

interface QrBoxStatusProps {
  children: string
  dimmed?: boolean
  /** Given when something failed. */
  onReload?: () => void
}

export function QrBoxStatus({ children, dimmed, onReload }: QrBoxStatusProps) {
  const { t, fromChinese } = useI18n()
  return (
    <div className={classNames('qr-box__status', dimmed && 'is-dimmed')} role="status">
      {onReload && <CloudOff className="i i-24 qr-box__failed" />}
      {fromChinese(children)}
      {onReload && (
        <Button variant="secondary" size="sm" onClick={() => onReload()}>
          {t('wxLogin.reload')}
        </Button>
      )}
    </div>
  )
}
