import { useEffect, useRef, useState } from 'react'
import type { Bridge } from '../../../bridge/objects'
import { WX_LOGIN_PARTITION } from '../../../common/wechat-login'
import { useI18n } from '../../i18n/locale'
import { useLatest } from '../../ui/use-latest'
import { useAuth } from '../auth-provider'
import { useQuietRetry } from '../use-quiet-retry'
import { useWxQrUrl } from '../wechat/use-wx-qr-url'
import { WxQrLoginBox } from '../wechat/wx-qr-login-box'
import { DirectLogin } from './direct-login'
import type { LoginActions } from './login-actions'

export function WechatLogin({ login }: { login: LoginActions }) {
  const { t } = useI18n()
  const { loginByWechat } = useAuth()
  const { qr, loading, error, load } = useWxQrUrl()
  const [resetKey, setResetKey] = useState(0)
  const exchanging = useRef(false)

  useEffect(() => void load(), [load])
  useQuietRetry(!qr && !loading, load)

  const startAgain = () => {
    exchanging.current = false
    setResetKey((key) => key + 1)
    void load()
  }
  const takeGrant = async (code: string, state: string) => {
    // The box and the main process may both have seen the same callback.
    if (exchanging.current) return
    if (!login.mayLogIn()) return startAgain()
    exchanging.current = true
    const done = await login.logIn(
      () => loginByWechat(code, state),
      // Some refusals say so themselves.
      (message) => (message.includes('重新扫码') ? message : t('login.rescan', { message })),
    )
    if (!done) startAgain()
  }
  const latestTakeGrant = useLatest(takeGrant)
  useEffect(() => {
    const { auth }: Partial<Bridge> = window
    return auth?.onWxCallback?.(({ code, state }) => void latestTakeGrant.current(code, state))
  }, [latestTakeGrant])

  return (
    <>
      <WxQrLoginBox
        {...{ qr, loading, error }}
        partition={WX_LOGIN_PARTITION}
        loginBusy={login.busy}
        callbackResetKey={resetKey}
        onCallback={takeGrant}
        onReload={load}
        testId="login-wechat-qr"
      />
      <DirectLogin login={login} />
    </>
  )
}
