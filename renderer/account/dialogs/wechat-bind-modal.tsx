import { useEffect, useRef, useState } from 'react'
import { WX_LOGIN_PARTITION } from '../../../common/wechat-login'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { useAuth } from '../auth-provider'
import { useSubmit } from '../use-submit'
import { useWxQrUrl } from '../wechat/use-wx-qr-url'
import { WxQrLoginBox } from '../wechat/wx-qr-login-box'
import { BlockingDialog } from './blocking-dialog'

export function WechatBindModal() {
  return useAuth().needsWechatBind ? <WechatBinding /> : null
}

function WechatBinding() {
  const { t } = useI18n()
  const { wxBind, logout } = useAuth()
  const { qr, loading, error, load } = useWxQrUrl()
  const { busy, submit } = useSubmit()
  const [resetKey, setResetKey] = useState(0)
  const binding = useRef(false)
  useEffect(() => void load(), [load])

  const bind = async (code: string, state: string) => {
    if (binding.current) return
    binding.current = true
    const done = await submit(
      () => wxBind(code, state),
      t('wechatBind.success'),
      (failure) => failure || t('wechatBind.failed'),
    )
    binding.current = false
    if (done) return
    setResetKey((key) => key + 1)
    void load()
  }
  return (
    <BlockingDialog
      title={t('wechatBind.title')}
      subtitle={t('wechatBind.subtitle')}
      busy={busy}
      data-testid="wechat-bind-modal"
    >
      <div className="account-dialog__body account-dialog__qr">
        <WxQrLoginBox
          {...{ qr, loading, error }}
          partition={WX_LOGIN_PARTITION}
          loginBusy={busy}
          callbackResetKey={resetKey}
          onCallback={bind}
          onReload={load}
          testId="wechat-bind-qr"
          pendingText={t('wechatBind.binding')}
        />
        <Button variant="ghost" disabled={busy} data-testid="wechat-bind-logout" onClick={() => void submit(logout)}>
          {t('workbench.logout')}
        </Button>
      </div>
    </BlockingDialog>
  )
}
