// The provider's login page runs in storage of its own, and comes back to an address of the backend with a grant.
export const WX_LOGIN_PARTITION = 'persist:wechat-login'
export const WX_CALLBACK_PATH = '/api/auth/wx/callback'

export interface WxGrant {
  code: string
  state: string
}

export const isWxCallbackUrl = (address: string): boolean =>
  URL.parse(address)?.pathname.endsWith(WX_CALLBACK_PATH) ?? false

/** What the provider grants when the user has confirmed. */
export function parseWxCallbackUrl(address: string): WxGrant | undefined {
  const query = isWxCallbackUrl(address) ? URL.parse(address)?.searchParams : undefined
  const code = query?.get('code')?.trim()
  return code ? { code, state: query?.get('state')?.trim() ?? '' } : undefined
}
