import path from 'node:path'

const MAX_CHARS = 120
/** What Linux takes as a name; a Chinese character needs three. */
const MAX_BYTES = 240

/** Makes a text from outside safe as the name of a local file; it keeps its ending when it is cut. */
export function safeFileName(name: unknown, fallback: string): string {
  const safe = String(name ?? '')
    // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what must go
    .replace(/[\\/:*?"<>|\u0000-\u001f\u007f]/g, '_')
    .trim()
    .replace(/^\.+|\.+$/g, '')
    .trim()
  if (!safe) return fallback
  const { name: stem, ext } = path.parse(safe)
  const ending = ext.length < 12 ? ext : ''
  let kept = [...(ending ? stem : safe)].slice(0, MAX_CHARS - ending.length)
  while (Buffer.byteLength(kept.join('')) > MAX_BYTES - ending.length) kept = kept.slice(0, -1)
  return kept.join('') + ending
}
