// The small part of YAML in which update feeds are written: top-level keys, and one list of files.

export interface FeedFile {
  url: string
  /** 128 hexadecimal digits, or standard Base64. */
  sha512?: string
  /** Bytes. */
  size?: number
}

export interface Feed {
  version: string
  files: FeedFile[]
  path?: string
  sha512?: string
  size?: number
}

const PAIR = /^([\w-]+):\s*(.*)$/
const ITEM = /^\s*-\s*(.*)$/

/** Undefined without a version that can be part of a file name. */
export function parseFeed(text: string): Feed | undefined {
  const top: Partial<Feed> = {}
  const files: FeedFile[] = []
  let isListing = false
  let current: FeedFile | undefined

  for (const raw of text.split('\n')) {
    const line = raw.trimEnd()
    if (/^\s*(?:#|$)/.test(line)) continue
    if (line === 'files:') {
      isListing = true
      current = undefined
      continue
    }
    const pair = PAIR.exec(line)
    if (pair) {
      isListing = false
      assignTop(top, pair)
    } else if (isListing) {
      const item = ITEM.exec(line)
      if (item) {
        current = { url: '' }
        files.push(current)
      }
      assignFileField(current, PAIR.exec(item?.[1] ?? line.trimStart()))
    }
  }

  const { version, path, sha512, size } = top
  if (!version || version.includes('/')) return
  if (!files.length && path) files.push({ url: path, sha512, size })
  return { ...top, version, files }
}

function assignTop(feed: Partial<Feed>, [, key, value = '']: RegExpExecArray): void {
  if (key === 'version' || key === 'path' || key === 'sha512') feed[key] = unquote(value)
  else if (key === 'size') feed.size = readSize(value)
}

function assignFileField(file: FeedFile | undefined, pair: RegExpExecArray | null): void {
  if (!file || !pair) return
  const [, key, value = ''] = pair
  if (key === 'url' || key === 'sha512') file[key] = unquote(value)
  else if (key === 'size') file.size = readSize(value)
}

/** Quotes go with nothing inside them changed; without them a comment behind the value goes. */
function unquote(raw: string): string {
  const value = raw.trim()
  const quoted = /^(["'])(.*)\1$/.exec(value)
  return quoted ? (quoted[2] ?? '') : value.replace(/\s+#.*$/, '').trim()
}

const readSize = (raw: string): number | undefined => Number(raw.replace(/\D/g, '')) || undefined
