import { useEffect, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { QrBox, QrBoxStatus } from '../wechat/qr-box'

export interface StaticQrBoxProps {
  qrUrl: string
  loading: boolean
  error: string
  onReload?: () => void
  testId?: string
  alt?: string
}

/** An address as a QR code of our own. */
export function StaticQrBox({ qrUrl, loading, error, onReload, testId = 'static-qr-box', alt }: StaticQrBoxProps) {
  const { t } = useI18n()
  const { image, failed } = useQrImage(qrUrl)
  const failure = error || (failed ? t('wxLogin.qrFailed') : '')
  function drawn() {
    if (loading) return <QrBoxStatus>{t('wxLogin.qrLoading')}</QrBoxStatus>
    if (failure) return <QrBoxStatus onReload={onReload}>{failure}</QrBoxStatus>
    if (image)
      return (
        <img className="qr-box__image" src={image} alt={alt ?? t('wxLogin.qrAlt')} data-testid={`${testId}-image`} />
      )
    return qrUrl && <QrBoxStatus>{t('wxLogin.qrLoading')}</QrBoxStatus>
  }
  return <QrBox data-testid={testId}>{drawn()}</QrBox>
}

function useQrImage(address: string) {
  const [drawn, setDrawn] = useState({ address: '', image: '', failed: false })
  useEffect(() => {
    if (!address) return
    let current = true
    const draw = async () => {
      const { toDataURL } = await import('qrcode')
      return toDataURL(address, { width: 220, margin: 2, color: { dark: '#000000', light: '#ffffff' } })
    }
    draw().then(
      (image) => current && setDrawn({ address, image, failed: false }),
      () => current && setDrawn({ address, image: '', failed: true }),
    )
    return () => {
      current = false
    }
  }, [address])
  return drawn.address === address ? drawn : { image: '', failed: false }
}
