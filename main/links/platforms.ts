import { defaultError } from '../../common/errors'
import { findShareLink } from '../../common/share-link'
import { isWebAddress } from '../media/download'

export type PlatformName = 'douyin' | 'kuaishou'
export interface SharePlatform {
  /** Subdomains included. */
  hosts: string[]
  home: string
  /** Names a cookie file that goes before the application's own. */
  cookieVariable: string
}

/** Platforms whose pages the application reads itself. Tests put pages of their own in their place. */
export const sharePlatforms: Record<PlatformName, SharePlatform> = {
  douyin: {
    hosts: ['douyin.com', 'iesdouyin.com'],
    home: 'https://www.douyin.com/',
    cookieVariable: 'QUORIX_DOUYIN_COOKIES',
  },
  kuaishou: {
    hosts: ['kuaishou.com', 'kuaishouapp.com', 'chenzhongtech.com', 'gifshow.com'],
    home: 'https://www.kuaishou.com/',
    cookieVariable: 'QUORIX_KUAISHOU_COOKIES',
  },
}

export function platformOf(link: string): PlatformName | undefined {
  const { hostname } = new URL(link)
  const names = Object.keys(sharePlatforms) as PlatformName[]
  return names.find((name) =>
    sharePlatforms[name].hosts.some((host) => hostname === host || hostname.endsWith(`.${host}`)),
  )
}

/** Media hosts of the platforms answer only what looks like a visitor of their pages. */
export function mediaHeaders(link: string): Record<string, string> {
  const platform = platformOf(link)
  return platform ? { referer: sharePlatforms[platform].home, 'user-agent': 'Mozilla/5.0' } : {}
}

/** The web address in what a user pasted, with or without words around it. */
export function requireShareLink(text: unknown): string {
  const pasted = typeof text === 'string' ? text.trim() : ''
  if (!pasted) throw defaultError('请输入视频链接')
  const link = findShareLink(pasted)
  if (!isWebAddress(link)) throw defaultError('未识别到有效的视频链接')
  return link
}
