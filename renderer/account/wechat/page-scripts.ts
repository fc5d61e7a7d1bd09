// Run inside WeChat's own login page, which has no interface but its class names. Each function is sent as text, so it
// may use nothing but its arguments.

export type WxPageProbeResult =
  | { mode: 'button'; avatar: string; nickname: string }
  /** An image address or a PNG data URL. */
  | { mode: 'qr'; src: string }
  | { mode: 'expired' }
  | { mode: 'loading' }

const QUICK_LOGIN_BUTTON = [
  '.loginPanel .weui_btn',
  '.impowerBox .login_btn',
  '.impowerBox a.btn_login',
  '.loginPanel a.btn_login',
  'a.btn_wechat_login',
].join()

const PARTS = {
  button: QUICK_LOGIN_BUTTON,
  avatar: '.panel_avatar img, .login_avatar img, .avatar img',
  nickname: '.panel_nickname, .nickname, .login_nickname',
  image: '.wrp_code img, .qrcode img',
  canvas: '.wrp_code canvas, .qrcode canvas',
  expired: '.qrcode_expired, .js_refresh_qrcode, .impowerBox .status_fail',
}

/** Leaves nothing of the page but its QR code, filling the view. */
export const WX_QR_PAGE_STYLE = `
html, body { width: 100% !important; height: 100% !important; min-width: 0 !important; margin: 0 !important; padding: 0 !important; overflow: hidden !important; background: #fff !important }
.impowerBox, .loginPanel { display: flex !important; flex-direction: column !important; align-items: center !important; justify-content: center !important; width: 100% !important; height: 100% !important; margin: 0 !important; padding: 0 !important }
.impowerBox :is(.title, .info, .status, .status_icon, .status_txt, .status_browser, .status_succ, .status_fail, .login_type, .login_type_other) { display: none !important }
.wrp_code, .qrcode { display: flex !important; align-items: center !important; justify-content: center !important; width: 100% !important; height: 100% !important; margin: 0 !important; padding: 0 !important; border: 0 !important }
:is(.wrp_code, .qrcode) img { width: 100% !important; height: 100% !important; margin: 0 !important; border: 0 !important; object-fit: contain !important }
`

function probe(parts: typeof PARTS, css: string): WxPageProbeResult {
  const styleId = 'lumivast-wx-qr-style'
  if (!document.getElementById(styleId)) {
    const style = document.createElement('style')
    style.id = styleId
    style.textContent = css
    document.head.append(style)
  }
  const sourceOf = (selector: string) => {
    const source = document.querySelector<HTMLImageElement>(selector)?.src ?? ''
    return source === 'about:blank' ? '' : source
  }
  if (document.querySelector(parts.button))
    return {
      mode: 'button',
      avatar: sourceOf(parts.avatar),
      nickname: document.querySelector(parts.nickname)?.textContent?.trim() ?? '',
    }
  const src = sourceOf(parts.image)
  if (src) return { mode: 'qr', src }
  const canvas = document.querySelector<HTMLCanvasElement>(parts.canvas)
  if (canvas)
    try {
      return { mode: 'qr', src: canvas.toDataURL('image/png') }
    } catch {
      return { mode: 'loading' }
    }
  const notice = document.querySelector(parts.expired)
  const shown = notice?.checkVisibility({ visibilityProperty: true }) && notice.getClientRects().length > 0
  return { mode: shown ? 'expired' : 'loading' }
}

function click(button: string): boolean {
  const found = document.querySelector<HTMLElement>(button)
  found?.click()
  return found !== null
}

const script = <Args extends unknown[]>(run: (...args: Args) => unknown, ...args: Args) =>
  `(${run})(${args.map((value) => JSON.stringify(value)).join()})`

export const WX_PAGE_PROBE_SCRIPT = script(probe, PARTS, WX_QR_PAGE_STYLE)
/** Answers whether there was a button to press. */
export const WX_QUICK_LOGIN_SCRIPT = script(click, QUICK_LOGIN_BUTTON)
