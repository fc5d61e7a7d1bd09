import type { Feed, FeedFile } from './feed'

/** The first file of the feed with this ending. */
export function pickFile(feed: Feed, ending: 'zip' | 'dmg' | 'exe'): FeedFile | undefined {
  const isWanted = (url: string) => new RegExp(`\\.${ending}(?:$|[?#])`, 'i').test(url)
  const listed = feed.files.find(({ url }) => isWanted(url))
  if (listed || !feed.path || !isWanted(feed.path)) return listed
  return { url: feed.path, sha512: feed.sha512, size: feed.size }
}

/** Bare file names lie in the version's own folder below the feed, everything else where it says. */
export function resolveArtifactUrl(feedUrl: string, version: string, reference: string): string {
  const place = reference.trim().replace(/^\.?\//, '')
  if (/^https?:\/\//i.test(place)) return place
  const below = !place || place.includes('/') ? place : `${version}/${place}`
  return new URL(below, `${feedUrl.replace(/\/+$/, '')}/`).href
}
