// What the pages know of the maker's sites. An empty value hides its control.
import replaceBanner from './samples/replace-banner.webp'
import showcase from './samples/showcase.mp4'

export const OFFICIAL_SITE_URL = ''

/** Below it lie the share links of the sample films. Only a server that answers them can start from one. */
const SAMPLE_LINKS = 'https://samples.nimbrel.example/'

export interface InspirationSample {
  /** Unique among the samples. */
  shareUrl: string
  ossUrl: string
  coverUrl: string
}

const files = import.meta.glob<string>('./samples/inspire-*', { eager: true, query: '?url', import: 'default' })
const names = Object.keys(files).flatMap((file) => /([\w-]+)\.mp4$/.exec(file)?.[1] ?? [])

export const INSPIRATION_SAMPLES: readonly InspirationSample[] = (SAMPLE_LINKS ? names : []).map((name) => ({
  shareUrl: SAMPLE_LINKS + name,
  ossUrl: files[`./samples/${name}.mp4`] ?? '',
  coverUrl: files[`./samples/${name}.webp`] ?? '',
}))

/** What viral replicate can do, shown until a task is chosen. */
export const REPLICATE_EXAMPLE_URL = showcase
/** At the head of the form that replaces things in pictures. */
export const IMAGE_REPLACE_BANNER_URL = replaceBanner
