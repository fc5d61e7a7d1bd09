import { HtmlPage } from './base/page'
import { badArgument } from './base/refusal'
import { everyone, type Family } from './base/routes'
import type { Service } from './base/service'
import type { User } from './base/state'

// There is one WeChat user here, the person at this machine. Several accounts may be bound to it; the last one is logged in.
const LOCAL_USER = { id: 'local', nickname: '本机微信' }

export const localWechat = () => ({ ...LOCAL_USER, boundAt: Date.now() })

export function redeemWechat({ wechatCodes }: Service, code: string): NonNullable<User['wechat']> {
  if (!wechatCodes.take(code)) throw badArgument('微信授权已失效，请重新扫码')
  return localWechat()
}

/** Stands in for the provider's page and offers what it offers where the desktop client is signed in: login by one click. */
export const wechat: Family = {
  'GET /api/auth/wx/qrcode': everyone(({ service }) => ({ qrUrl: `${service.origin}/wechat` })),

  'GET /wechat': everyone(({ service }) => {
    const code = service.wechatCodes.issue(true)
    return new HtmlPage(
      '微信登录',
      `<div class="loginPanel">
        <p class="panel_nickname">${LOCAL_USER.nickname}</p>
        <a class="weui_btn" href="/api/auth/wx/callback?code=${code}&state=local">微信快捷登录</a>
      </div>`,
    )
  }),
}
