// Reads a platform's page in the installed browser, as a visitor would see it.
import { defaultError } from '../../common/errors'
import { type Cookie, type VisitedPage, visit } from '../../platform/headless'
import { pause } from '../core/waiting'
import { findPageVideos, type PageVideo } from './page-videos'

const LIMIT_MS = 45_000
const LOOK_EVERY_MS = 250
/** How long the page's own data may come after its player. */
const PLAYER_PATIENCE_MS = 2000

/** Pages begin to play by themselves, and the browser without a window would be heard. */
const MUTE = `addEventListener('play', ({ target }) => { target.muted = true }, true)`
const READ_PLAYER = `(() => {
  for (const player of document.querySelectorAll('video'))
    for (const url of [player.currentSrc, player.src, ...[...player.querySelectorAll('source')].map(({ src }) => src)])
      if (/^https?:/.test(url))
        return { urls: [url], title: document.title, durationSec: player.duration || 0, coverUrl: player.poster }
})()`

export interface ShareVisit {
  cookies?: Cookie[]
  signal?: AbortSignal
  limitMs?: number
}

/** The video that a link leads to. Fails when the page shows none in time. */
export async function readSharePage(
  link: string,
  { cookies, signal, limitMs = LIMIT_MS }: ShareVisit = {},
): Promise<PageVideo> {
  const limit = AbortSignal.timeout(limitMs)
  const stop = signal ? AbortSignal.any([signal, limit]) : limit
  const seen = new SeenVideos()
  try {
    return await visit({ cookies, onJson: seen.take, signal: stop }, (page) => findVideo(page, link, seen, stop))
  } catch (failure) {
    signal?.throwIfAborted()
    throw limit.aborted ? defaultError('页面中没有找到视频') : failure
  }
}

export async function openQuietly(page: VisitedPage, link: string): Promise<void> {
  await page.open(link)
  await page.evaluate(MUTE).catch(() => undefined)
}

/** Videos that the pages of a visit have told of, by their ids. */
export class SeenVideos extends Map<string, PageVideo> {
  readonly take = (_url: string, body: unknown): void => {
    for (const video of findPageVideos(body)) this.set(video.id, video)
  }
}

export async function findVideo(
  page: VisitedPage,
  link: string,
  seen: SeenVideos,
  stop: AbortSignal,
): Promise<PageVideo> {
  seen.clear()
  await openQuietly(page, link)
  let playerSince: number | undefined
  for (;;) {
    stop.throwIfAborted()
    // Between two pages of a redirect there is nothing to ask.
    const address = await page.url().catch(() => '')
    // Pages also load what they recommend; only the video that the address names is the one shared.
    const named = address.split(/[/?&=#]/).flatMap((part) => seen.get(part) ?? [])[0]
    if (named) return named
    const player = isVideoPage(address) ? await readPlayer(page) : undefined
    playerSince = player && (playerSince ?? Date.now())
    if (player && playerSince && Date.now() - playerSince >= PLAYER_PATIENCE_MS) return player
    await pause(LOOK_EVERY_MS, stop)
  }
}

/** A link to a removed video leads to the platform's front page, which plays something else. */
const isVideoPage = (address: string) => URL.canParse(address) && new URL(address).pathname !== '/'

async function readPlayer(page: VisitedPage): Promise<PageVideo | undefined> {
  const player = await page.evaluate<Omit<PageVideo, 'id' | 'author'> | undefined>(READ_PLAYER).catch(() => undefined)
  return player && { ...player, id: '', author: '' }
}
