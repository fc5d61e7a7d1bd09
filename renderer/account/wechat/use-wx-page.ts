import { type RefObject, useEffect, useRef, useState } from 'react'
import type { EmbeddedViewElement } from '../../../bridge/embedded-view'
import type { WxGrant } from '../../../common/wechat-login'
import { useLatest } from '../../ui/use-latest'
import { WX_QUICK_LOGIN_SCRIPT } from './page-scripts'
import type { WxQrAddress } from './use-wx-qr-url'
import { type WxPageState, WxPageView } from './wx-page-view'

const LOAD_DELAY_MS = 150
/** By then the client on this computer has asked its user. */
const QUICK_LOGIN_HOLD_MS = 6000

export interface WxPageOptions {
  /** A new one, even of the same address, starts anew. */
  qr: WxQrAddress | null
  partition: string
  /** The owner is exchanging what `onCallback` brought. */
  loginBusy: boolean
  /** With each change the same callback counts again. */
  callbackResetKey: number
  onCallback: (code: string, state: string) => void
  onReload: () => void
}

/** What the provider's login page shows, while an unseen view holds it. */
export function useWxPage(view: RefObject<EmbeddedViewElement | null>, options: WxPageOptions) {
  const { qr, partition, loginBusy, callbackResetKey, onCallback, onReload } = options
  const [page, setPage] = useState<WxPageState>({ mode: 'loading' })
  const [exchanging, setExchanging] = useState(false)
  const [clicking, setClicking] = useState(false)
  const lastGrant = useRef('')
  const pending = exchanging || loginBusy

  const take = ({ code, state }: WxGrant) => {
    const grant = `${code}:${state}`
    if (grant === lastGrant.current) return
    lastGrant.current = grant
    setExchanging(true)
    onCallback(code, state)
  }
  const owner = useLatest({ take, renew: onReload, isBusy: () => pending })

  useEffect(() => {
    setPage({ mode: 'loading' })
    const element = view.current
    if (!qr || !element) return
    let open: WxPageView | undefined
    const timer = window.setTimeout(() => {
      open = new WxPageView(
        element,
        { url: qr.url, partition },
        {
          show: setPage,
          take: (grant) => owner.current.take(grant),
          renew: () => owner.current.renew(),
          isBusy: () => owner.current.isBusy(),
        },
      )
    }, LOAD_DELAY_MS)
    return () => {
      window.clearTimeout(timer)
      open?.end()
    }
  }, [qr, partition, view, owner])

  // biome-ignore lint/correctness/useExhaustiveDependencies: these are the ways in which the owner gives the box back
  useEffect(() => {
    lastGrant.current = ''
    setExchanging(false)
  }, [qr, callbackResetKey])
  useEffect(() => {
    if (!loginBusy) setExchanging(false)
  }, [loginBusy])
  useEffect(() => {
    if (pending) setClicking(false)
  }, [pending])
  useEffect(() => {
    if (!clicking) return
    const timer = window.setTimeout(() => setClicking(false), QUICK_LOGIN_HOLD_MS)
    return () => window.clearTimeout(timer)
  }, [clicking])

  const quickLogin = async () => {
    if (clicking || pending) return
    setClicking(true)
    if (await view.current?.run(WX_QUICK_LOGIN_SCRIPT).catch(() => false)) return
    setClicking(false)
    onReload()
  }
  return { page, pending, clicking, quickLogin }
}
