import { defaultError } from '../../common/errors'

const MOST_REDIRECTS = 5
const LOOPBACK = /^(?:127\.0\.0\.1|localhost|\[::1\])$/

/** Nobody between the server and this machine can have changed what comes from there. */
function isSecure(address: string): boolean {
  const { protocol, hostname } = new URL(address)
  return protocol === 'https:' || (protocol === 'http:' && LOOPBACK.test(hostname))
}

/** `fetch` for what gets installed: every address on the way must be encrypted. */
export async function secureFetch(address: string, init: RequestInit = {}, left = MOST_REDIRECTS): Promise<Response> {
  if (!isSecure(address)) throw defaultError('更新地址没有加密，已停止下载')
  const response = await fetch(address, { ...init, redirect: 'manual' })
  const location = response.headers.get('location')
  if (response.status < 300 || response.status > 399 || !location) return response
  await response.body?.cancel()
  if (!left) throw defaultError('更新地址跳转过多')
  return secureFetch(new URL(location, address).href, init, left - 1)
}
