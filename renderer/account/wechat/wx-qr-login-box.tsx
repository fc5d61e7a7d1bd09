import { useRef } from 'react'
import type { EmbeddedViewElement } from '../../../bridge/embedded-view'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { classNames } from '../../ui/kit/class-names'
import { WechatIcon } from '../../ui/kit/own-icons'
import { QrBox, QrBoxStatus } from './qr-box'
import { useWxPage, type WxPageOptions } from './use-wx-page'

declare module 'react' {
  namespace JSX {
    interface IntrinsicElements {
      'embedded-view': React.HTMLAttributes<HTMLElement> & { ref?: React.Ref<EmbeddedViewElement> }
    }
  }
}

export interface WxQrLoginBoxProps extends Omit<WxPageOptions, 'loginBusy' | 'callbackResetKey'> {
  loginBusy?: boolean
  callbackResetKey?: number
  /** The owner is asking for an address. */
  loading: boolean
  error: string
  testId?: string
  pendingText?: string
}

/** The provider's login page, drawn as our own: its QR code, or its button where WeChat runs on this computer. */
export function WxQrLoginBox({
  loginBusy = false,
  callbackResetKey = 0,
  loading,
  error,
  testId = 'wx-qr-box',
  pendingText,
  ...rest
}: WxQrLoginBoxProps) {
  const { t } = useI18n()
  const view = useRef<EmbeddedViewElement>(null)
  const { page, pending, clicking, quickLogin } = useWxPage(view, { ...rest, loginBusy, callbackResetKey })
  const failure = loading ? '' : error || (page.mode === 'failed' ? t('wxLogin.qrLoadFailed') : '')

  function drawn() {
    if (pending) return <QrBoxStatus>{pendingText ?? t('wxLogin.loggingIn')}</QrBoxStatus>
    if (failure) return <QrBoxStatus onReload={rest.onReload}>{failure}</QrBoxStatus>
    if (!rest.qr) return loading && <QrBoxStatus>{t('wxLogin.qrLoading')}</QrBoxStatus>
    if (page.mode === 'loading') return <QrBoxStatus dimmed>{t('wxLogin.fetchingQr')}</QrBoxStatus>
    if (page.mode === 'qr-image')
      return <img className="qr-box__image" src={page.src} alt={t('wxLogin.qrAlt')} data-testid={`${testId}-image`} />
    if (page.mode === 'quick-login')
      return <QuickLogin {...page} clicking={clicking} onClick={quickLogin} testId={`${testId}-quick-login`} />
  }
  const revealed = page.mode === 'revealed' && !pending && !failure
  return (
    <QrBox data-testid={testId}>
      {rest.qr && <embedded-view ref={view} className={classNames('qr-box__page', revealed && 'is-revealed')} />}
      {drawn()}
    </QrBox>
  )
}

interface QuickLoginProps {
  avatar: string
  nickname: string
  clicking: boolean
  onClick: () => void
  testId: string
}

function QuickLogin({ avatar, nickname, clicking, onClick, testId }: QuickLoginProps) {
  const { t } = useI18n()
  return (
    <div className="qr-box__quick" data-testid={testId}>
      {avatar ? (
        <img className="qr-box__avatar" src={avatar} alt={nickname || t('wxLogin.avatarAlt')} />
      ) : (
        <span className="qr-box__avatar">
          <WechatIcon size={40} />
        </span>
      )}
      {nickname && (
        <strong className="cut" title={nickname}>
          {nickname}
        </strong>
      )}
      <small>{t('wxLogin.pcDetected')}</small>
      <Button size="lg" busy={clicking} disabled={clicking} onClick={onClick}>
        {t(clicking ? 'wxLogin.loggingIn' : 'wxLogin.quickLogin')}
      </Button>
    </div>
  )
}
