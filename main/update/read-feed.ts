/*
 * Fetches the feed file and parses it, making up to three attempts. `readFeed` owns the loop and
 * the pauses and wraps the last failure, while `tryFeed` makes one request under a time limit. A
 * bad status or an unreadable body throws as well, so it is retried just like a lost connection.
 */
import { defaultError } from '../../common/errors'
import { reasonOf } from '../core/failures'
import { type Feed, parseFeed } from './feed'
import type { Machine } from './machine'
import { secureFetch } from './secure-fetch'
import { formatError, warn } from './update-log'

const TIMEOUT_MS = 15_000
const TRIES = 3
const PAUSE_MS = 800

/** The newest version that the feed file names. A network that fails for a moment gets two more tries. */
export async function readFeed(name: string, { feedUrl, pause }: Machine): Promise<Feed> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await tryFeed(`${feedUrl}/${name}?t=${Date.now()}-${attempt}`, name)
    } catch (failure) {
      if (attempt === TRIES) throw new Error(`检查更新失败：${reasonOf(failure)}`, { cause: failure })
      warn('feed failed, retry:', formatError(failure))
      // Waits 800 ms after the first failure and 1600 ms after the second.
      await pause(PAUSE_MS * attempt)
    }
  }
}

async function tryFeed(address: string, name: string): Promise<Feed> {
  const silence = new AbortController()
  // The limit covers redirects and the reading of the body too, since the timer is cleared after
  // parsing.
  const timer = setTimeout(() => silence.abort(defaultError('更新服务器没有响应')), TIMEOUT_MS)
  try {
    const headers = { 'Cache-Control': 'no-cache', Pragma: 'no-cache' }
    const response = await secureFetch(address, { headers, signal: silence.signal })
    if (!response.ok) {
      await response.body?.cancel()
      throw defaultError(`HTTP ${response.status}`)
    }
    const feed = parseFeed(await response.text())
    if (!feed) throw defaultError(`${name} 解析失败`)
    return feed
  } finally {
    clearTimeout(timer)
  }
}
