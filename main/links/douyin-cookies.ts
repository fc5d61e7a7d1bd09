// Cookies of an anonymous visit, without which the platform shows its videos to nobody.
import { stat } from 'node:fs/promises'
import { defaultError } from '../../common/errors'
import type { LogLine } from '../../common/records/core'
import { type Cookie, visit } from '../../platform/headless'
import { reasonOf } from '../core/failures'
import { pause } from '../core/waiting'
import { harvestTarget, workingJar } from './cookie-files'
import { writeCookieJar } from './cookie-jar'
import { sharePlatforms } from './platforms'
import { findVideo, openQuietly, SeenVideos } from './read-share-page'

const MAX_AGE_MS = 30 * 60_000
const PATIENCE_MS = 30_000
const LIMIT_MS = 60_000
const LOOK_EVERY_MS = 300
const FEWEST_COOKIES = 15
const ATTEMPTS = 2

export interface CookieRefresh {
  cookiesFile?: string
  maxAgeMs?: number
  /** Harvests whatever the jar's age. */
  force?: boolean
  onLog?(line: LogLine): void
  /** How long the page may take to set its cookies. */
  patienceMs?: number
}
export interface RefreshedCookies {
  file: string
  refreshed: boolean
  /** -1 when this call harvested nothing. */
  cookieCount: number
}

let running: Promise<number> | undefined

export async function ensureFreshDouyinCookie(refresh: CookieRefresh = {}): Promise<RefreshedCookies> {
  const { cookiesFile = workingJar('douyin'), maxAgeMs = MAX_AGE_MS, force = false } = refresh
  const file = await harvestTarget(cookiesFile)
  const unchanged = { file, refreshed: false, cookieCount: -1 }
  if (running) {
    await running
    return unchanged
  }
  if (!force && (await ageOf(file)) < maxAgeMs) return unchanged
  running ??= harvestInto(file, refresh).finally(() => {
    running = undefined
  })
  return { file, refreshed: true, cookieCount: await running }
}

const ageOf = (file: string): Promise<number> =>
  stat(file).then(
    ({ mtimeMs }) => Date.now() - mtimeMs,
    () => Number.POSITIVE_INFINITY,
  )

async function harvestInto(file: string, { onLog = () => undefined, patienceMs }: CookieRefresh): Promise<number> {
  onLog({ level: 'info', text: '正在自动刷新抖音 Cookie（无头浏览器收割匿名会话，约 30 秒）…' })
  for (let attempt = 1; ; attempt++) {
    try {
      const cookies = await harvest(patienceMs)
      await writeCookieJar(file, cookies)
      onLog({ level: 'info', text: `抖音 Cookie 已刷新（${cookies.length} 个）` })
      return cookies.length
    } catch (failure) {
      onLog({ level: 'warn', text: `抖音 Cookie 刷新第 ${attempt} 次失败：${reasonOf(failure)}` })
      if (attempt === ATTEMPTS) throw failure
    }
  }
}

function harvest(patienceMs = PATIENCE_MS): Promise<Cookie[]> {
  const { home } = sharePlatforms.douyin
  const seen = new SeenVideos()
  const signal = AbortSignal.timeout(LIMIT_MS + patienceMs)
  return visit({ onJson: seen.take, signal }, async (page) => {
    await openQuietly(page, home)
    const patience = Date.now() + patienceMs
    const isComplete = async () => seen.size > 0 && (await page.cookies()).length >= FEWEST_COOKIES
    while (Date.now() < patience && !(await isComplete())) await pause(LOOK_EVERY_MS, signal)

    const { length } = await page.cookies()
    if (length < FEWEST_COOKIES) throw defaultError(`只得到 ${length} 个 Cookie`)
    // Cookies that open no video are worth nothing.
    const [videoId] = seen.keys()
    if (videoId) await findVideo(page, new URL(`video/${videoId}`, home).href, seen, signal)
    return page.cookies()
  })
}
