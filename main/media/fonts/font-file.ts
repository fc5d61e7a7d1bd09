// Reads as much of an OpenType file as it takes to know whether a character has a glyph. All numbers are big-endian.
import fs from 'node:fs'

const COLLECTION = '74746366'
const SINGLE_FONTS = ['00010000', '74727565', '4F54544F']
const SMALLEST_FONT = 1024
const CHINESE = ['中', '文', '国']

interface Table {
  offset: number
  length: number
}

/** Fewer bytes than asked for when the file ends before. */
function readAt(file: number, offset: number, length: number): Buffer {
  // Negative when the offset lies past the end, which then gives an empty buffer instead of an
  // error.
  const rest = fs.fstatSync(file).size - offset
  const bytes = Buffer.alloc(Math.max(0, Math.min(length, rest)))
  return bytes.subarray(0, fs.readSync(file, bytes, 0, bytes.length, offset))
}

/**
 * Turns errors into undefined, also those of reading a number past the end of a short buffer, so
 * the parsers inside needn't check every length. The file is closed on return, so lazy work such
 * as unicodeMaps has to be finished inside the callback.
 */
function withFile<T>(filePath: string, read: (file: number) => T): T | undefined {
  let file: number | undefined
  try {
    file = fs.openSync(filePath, 'r')
    return read(file)
  } catch {
    return undefined
  } finally {
    if (file !== undefined) fs.closeSync(file)
  }
}

/**
 * The upper case has to stay, since the result is compared with the constants as text.
 */
const signatureOf = (head: Buffer) => head.toString('hex', 0, 4).toUpperCase()

export const isValidFontFile = (filePath: string): boolean =>
  [COLLECTION, ...SINGLE_FONTS].includes(withFile(filePath, (file) => signatureOf(readAt(file, 0, 4))) ?? '')

/** Of a collection, the first font counts, as it does for FFmpeg. */
export function findTable(file: number, tag: string): Table | undefined {
  const head = readAt(file, 0, 16)
  const signature = signatureOf(head)
  if (signature !== COLLECTION && !SINGLE_FONTS.includes(signature)) return
  // A collection keeps the place of its first font's directory at byte 12. Table offsets count
  // from the start of the file in both cases.
  const directory = signature === COLLECTION ? head.readUInt32BE(12) : 0
  const count = readAt(file, directory, 12).readUInt16BE(4)
  const records = readAt(file, directory + 12, count * 16)
  for (let at = 0; at < count * 16; at += 16)
    if (records.toString('latin1', at, at + 4) === tag)
      return { offset: records.readUInt32BE(at + 8), length: records.readUInt32BE(at + 12) }
}

/** Format 4: segments of the first 65536 characters. 0 where there is no glyph, undefined when the table is of another format or cut short. */
export function cmap4Glyph(table: Buffer, codePoint: number): number | undefined {
  if (codePoint > 0xffff || table.length < 14) return 0
  if (table.readUInt16BE(0) !== 4) return
  // Twice the number of segments, which is also the length in bytes of each of the four arrays;
  // that is why segment steps by 2.
  const size = table.readUInt16BE(6)
  // The 2 skips the filler between the ends and the starts.
  const starts = 14 + size + 2
  const deltas = starts + size
  const ranges = deltas + size
  if (table.length < ranges + size) return
  for (let segment = 0; segment < size; segment += 2) {
    // Segments are sorted by their last character, so the first that ends at or after the code
    // point is the one that can hold it.
    if (codePoint > table.readUInt16BE(14 + segment)) continue
    const start = table.readUInt16BE(starts + segment)
    if (codePoint < start) return 0
    const delta = table.readInt16BE(deltas + segment)
    const range = table.readUInt16BE(ranges + segment)
    if (range === 0) return (codePoint + delta) & 0xffff
    // The range counts from its own place in the table. With a size of 6, ranges is 34, and a
    // second segment with range 4 has its first character's glyph at 34 + 2 + 4 = 40.
    const at = ranges + segment + range + 2 * (codePoint - start)
    const glyph = at + 2 <= table.length ? table.readUInt16BE(at) : 0
    // A listed 0 means no glyph and must not be shifted by the delta into a real one.
    return glyph && (glyph + delta) & 0xffff
  }
  return 0
}

/** Format 12: groups over all characters. Answers as the other. */
export function cmap12Glyph(table: Buffer, codePoint: number): number | undefined {
  if (table.length < 16) return 0
  if (table.readUInt16BE(0) !== 12) return
  const end = 16 + table.readUInt32BE(12) * 12
  if (table.length < end) return
  for (let group = 16; group < end; group += 12) {
    const start = table.readUInt32BE(group)
    if (codePoint < start || codePoint > table.readUInt32BE(group + 4)) continue
    return table.readUInt32BE(group + 8) + codePoint - start
  }
  return 0
}

const isDrawn = (glyph: number | undefined) => (glyph === undefined ? undefined : glyph !== 0)
export const cmap4HasGlyph = (table: Buffer, codePoint: number) => isDrawn(cmap4Glyph(table, codePoint))
export const cmap12HasGlyph = (table: Buffer, codePoint: number) => isDrawn(cmap12Glyph(table, codePoint))

/** The character maps for Unicode, each with its format. */
function* unicodeMaps(file: number): Generator<{ format: number; table: Buffer }> {
  const cmap = findTable(file, 'cmap')
  if (!cmap) return
  const count = readAt(file, cmap.offset, 4).readUInt16BE(2)
  const records = readAt(file, cmap.offset + 4, count * 8)
  for (let at = 0; at < count * 8; at += 8) {
    const platform = records.readUInt16BE(at)
    const encoding = records.readUInt16BE(at + 2)
    if (platform !== 0 && !(platform === 3 && (encoding === 1 || encoding === 10))) continue
    // Places in the records count from the start of the cmap table, not of the file.
    const offset = cmap.offset + records.readUInt32BE(at + 4)
    const head = readAt(file, offset, 8)
    const format = head.readUInt16BE(0)
    // Format 12 has a 32-bit length at byte 4, where format 4 has 16 bits at byte 2.
    const length = format === 12 ? head.readUInt32BE(4) : head.readUInt16BE(2)
    if (length && (format === 4 || format === 12)) yield { format, table: readAt(file, offset, length) }
  }
}

/** Undefined when the file can't tell. */
export function fontFileHasGlyph(filePath: string, codePoint: number): boolean | undefined {
  return withFile(filePath, (file) => {
    if (fs.fstatSync(file).size < SMALLEST_FONT) return
    let answer: boolean | undefined
    for (const { format, table } of unicodeMaps(file)) {
      const found = format === 4 ? cmap4HasGlyph(table, codePoint) : cmap12HasGlyph(table, codePoint)
      if (found) return true
      // A map that can't be read doesn't wipe out an earlier no: false, then undefined, stays
      // false.
      answer = found ?? answer
    }
    return answer
  })
}

export function fontFileSupportsCjk(filePath: string): boolean | undefined {
  const answers = CHINESE.map((character) => fontFileHasGlyph(filePath, character.codePointAt(0) as number))
  // One drawn character is enough for true; undefined is left for when none of the three gave an
  // answer.
  return answers.includes(true) || (answers.includes(false) ? false : undefined)
}

/** One font of a collection as a file of its own: its directory, with its tables moved up behind it. */
export function extractFace(collection: Buffer, index: number): Buffer {
  const directory = collection.readUInt32BE(12 + 4 * index)
  const count = collection.readUInt16BE(directory + 4)
  // A copy, because the offsets in it are rewritten below and the collection must stay as it is.
  const head = Buffer.from(collection.subarray(directory, directory + 12 + 16 * count))
  const tables: Buffer[] = []
  let end = head.length
  for (let record = 12; record < head.length; record += 16) {
    const offset = head.readUInt32BE(record + 8)
    const length = head.readUInt32BE(record + 12)
    // Fills up to a multiple of 4, where the next table has to begin: a length of 5 gets 3 bytes,
    // a length of 8 gets none.
    const padding = -length & 3
    head.writeUInt32BE(end, record + 8)
    tables.push(collection.subarray(offset, offset + length), Buffer.alloc(padding))
    end += length + padding
  }
  return Buffer.concat([head, ...tables])
}
