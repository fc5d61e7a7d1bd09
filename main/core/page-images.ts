// Images that pages send as bytes.
import type { ImageBytes } from '../../common/records/core'
import { desktop } from './desktop'

const EXTENSION_OF_MIME: Record<string, string> = {
  'image/jpeg': 'jpg',
  'image/jpg': 'jpg',
  'image/png': 'png',
  'image/webp': 'webp',
  'image/gif': 'gif',
  'image/bmp': 'bmp',
  'image/x-ms-bmp': 'bmp',
}

const lowered = (text: unknown) => (typeof text === 'string' ? text.trim().toLowerCase() : '')

/** The image's type as a file ending, from its MIME type or else its name; undefined when it is none of `accepted`. */
export function imageExtension({ name, mime }: ImageBytes, accepted: readonly string[]): string | undefined {
  const [, ending] = /\.([^.]*)$/.exec(lowered(name)) ?? []
  const extension = EXTENSION_OF_MIME[lowered(mime)] ?? (ending === 'jpeg' ? 'jpg' : ending)
  return extension && accepted.includes(extension) ? extension : undefined
}

/** The clipboard's picture as pages take it, or null. */
export async function readClipboardImage(): Promise<ImageBytes | null> {
  const bytes = await desktop().readClipboardImage()
  return bytes?.length ? { name: `clipboard-${Date.now()}.png`, mime: 'image/png', bytes } : null
}
