// What the platforms' pages load about their videos.
import { type Fields, isRecord } from '../../common/values'

export interface PageVideo {
  id: string
  /** All lead to the same film; some are refused. */
  urls: string[]
  title: string
  author: string
  durationSec: number
  coverUrl: string
}
const DEEPEST = 14

const fieldsOf = (value: unknown): Fields => (isRecord(value) ? value : {})
const text = (value: unknown): string => (typeof value === 'string' || typeof value === 'number' ? String(value) : '')
const seconds = (milliseconds: unknown): number => (Number(milliseconds) || 0) / 1000
const addressesIn = (place: unknown): string[] => {
  const list = fieldsOf(place).url_list
  return Array.isArray(list) ? list.map(text).filter((url) => /^https?:/.test(url)) : []
}

/** One reader for each platform's record of a video. */
const READERS: ((record: Fields) => PageVideo | undefined)[] = [
  ({ aweme_id, desc, author, video }) => {
    const { play_addr, cover, duration } = fieldsOf(video)
    const urls = addressesIn(play_addr)
    if (!aweme_id || !urls.length) return
    const about = { title: text(desc), author: text(fieldsOf(author).nickname), durationSec: seconds(duration) }
    return { id: text(aweme_id), urls, ...about, coverUrl: addressesIn(cover)[0] ?? '' }
  },
  ({ photo, author }) => {
    const { id, photoUrl, caption, duration, coverUrl } = fieldsOf(photo)
    const url = text(photoUrl)
    if (!id || !/^https?:/.test(url)) return
    const about = { title: text(caption), author: text(fieldsOf(author).name), durationSec: seconds(duration) }
    return { id: text(id), urls: [url], ...about, coverUrl: text(coverUrl) }
  },
]

/** Every video that a JSON answer tells of, however deep. */
export function findPageVideos(body: unknown, depth = 0): PageVideo[] {
  if (typeof body !== 'object' || !body || depth > DEEPEST) return []
  const own = READERS.flatMap((read) => read(fieldsOf(body)) ?? [])
  return own.length ? own : Object.values(body).flatMap((value) => findPageVideos(value, depth + 1))
}
