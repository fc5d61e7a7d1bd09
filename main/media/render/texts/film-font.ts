// Fonts as the film's text renderer needs them: single faces, each under a name of its own, measured as browsers measure.
import { readFile, rename, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { onceFree } from '../../../../common/once-free.mjs'
import { cmap4Glyph, cmap12Glyph, extractFace } from '../../fonts/font-file'

export interface FilmFont {
  /** Under which the text script finds it. */
  name: string
  /** Of a line box, in units of the font size. */
  ascent: number
  descent: number
  /** Drawn slanted already. */
  italic: boolean
  has(codePoint: number): boolean
  /** Of all characters one after the other, in units of the font size. */
  widthOf(text: string): number
}

const COLLECTION = 'ttcf'
const USE_TYPO_METRICS = 1 << 7
const ITALIC = 1 << 1

interface Table {
  offset: number
  length: number
}

function tablesOf(font: Buffer): Map<string, Table> {
  const tables = new Map<string, Table>()
  for (let at = 12; at < 12 + 16 * font.readUInt16BE(4); at += 16)
    tables.set(font.toString('latin1', at, at + 4), {
      offset: font.readUInt32BE(at + 8),
      length: font.readUInt32BE(at + 12),
    })
  return tables
}

function measure(font: Buffer) {
  const tables = tablesOf(font)
  const [head, hhea, os2] = ['head', 'hhea', 'OS/2'].map((tag) => tables.get(tag)?.offset)
  if (!head || !hhea || !tables.has('cmap')) throw new Error('字体文件损坏')
  const unitsPerEm = font.readUInt16BE(head + 18)
  // Where its designer asks for it, browsers take the line's height from another place.
  const typo = os2 && font.readUInt16BE(os2 + 62) & USE_TYPO_METRICS ? os2 + 68 : hhea + 4
  return {
    unitsPerEm,
    ascent: font.readInt16BE(typo) / unitsPerEm,
    descent: -font.readInt16BE(typo + 2) / unitsPerEm,
    italic: (font.readUInt16BE(head + 44) & ITALIC) !== 0,
  }
}

function nameTable(name: string): Buffer {
  const text = Buffer.from(name, 'utf16le').swap16()
  const ids = [1, 4, 6]
  const head = Buffer.alloc(6 + 12 * ids.length)
  head.writeUInt16BE(ids.length, 2)
  head.writeUInt16BE(head.length, 4)
  // Platform, encoding and language: Windows, Unicode, English.
  for (const [index, id] of ids.entries())
    for (const [field, value] of [3, 1, 0x409, id, text.length, 0].entries())
      head.writeUInt16BE(value, 6 + 12 * index + 2 * field)
  return Buffer.concat([head, text])
}

/**
 * The renderer takes a font's size from its height above and below the baseline, and slants letters about their upper edge.
 * With one em below and nothing above, sizes are those of style sheets and letters slant about the baseline.
 */
function withHeights(font: Buffer, table: Table | undefined, at: number, above: number, below: number) {
  if (!table) return
  const changed = Buffer.from(font.subarray(table.offset, table.offset + table.length))
  changed.writeInt16BE(above, at)
  changed.writeInt16BE(below, at + 2)
  return changed
}

/** The records of a character map for Windows: those of the first 65536 characters and of all. */
function mapRecords(map: Buffer): { basic?: number; whole?: number } {
  const records = Array.from({ length: map.readUInt16BE(2) }, (_, index) => 4 + 8 * index)
  const find = (encoding: number) =>
    records.find((at) => map.readUInt16BE(at) === 3 && map.readUInt16BE(at + 2) === encoding)
  return { basic: find(1), whole: find(10) }
}

/** The renderer looks at the first of the two only, and is pointed to the other. */
function withWholeMap(map: Buffer): Buffer {
  const changed = Buffer.from(map)
  const { basic, whole } = mapRecords(map)
  if (basic && whole) changed.writeUInt32BE(map.readUInt32BE(whole + 4), basic + 4)
  return changed
}

/** Nothing is known of a font without a map for Windows. */
function glyphFinder(map: Buffer): (codePoint: number) => number | undefined {
  const { basic, whole = basic } = mapRecords(map)
  if (!whole) return () => undefined
  const table = Buffer.from(map.subarray(map.readUInt32BE(whole + 4)))
  return (codePoint) => cmap12Glyph(table, codePoint) ?? cmap4Glyph(table, codePoint)
}

/** The width of each glyph in font units; all behind the last that is told are as wide as that. */
function glyphWidths(font: Buffer, tables: Map<string, Table>): (glyph: number) => number {
  const [hhea, hmtx] = ['hhea', 'hmtx'].map((tag) => tables.get(tag)?.offset)
  if (!hhea || !hmtx) throw new Error('字体文件损坏')
  const count = font.readUInt16BE(hhea + 34)
  const widths = Buffer.from(font.subarray(hmtx, hmtx + 4 * count))
  return (glyph) => widths.readUInt16BE(4 * Math.min(glyph, count - 1))
}

/** The pieces of a font file in which some tables are replaced. */
function withTables(font: Buffer, replaced: Record<string, Buffer | undefined>): Buffer[] {
  const directory = Buffer.from(font.subarray(0, 12 + 16 * font.readUInt16BE(4)))
  const parts: Buffer[] = [directory]
  let end = directory.length
  for (let at = 12; at < directory.length; at += 16) {
    const offset = directory.readUInt32BE(at + 8)
    const own = font.subarray(offset, offset + directory.readUInt32BE(at + 12))
    const table = replaced[directory.toString('latin1', at, at + 4)] ?? own
    directory.writeUInt32BE(end, at + 8)
    directory.writeUInt32BE(table.length, at + 12)
    parts.push(table, Buffer.alloc(-table.length & 3))
    end += table.length + (-table.length & 3)
  }
  return parts
}

/** Writes a copy into the folder. The name must be new there; system fonts of the same name would get in the way. */
export async function writeFilmFont(file: string, name: string, folder: string): Promise<FilmFont> {
  const bytes = await readFile(file)
  const font = bytes.toString('latin1', 0, 4) === COLLECTION ? extractFace(bytes, 0) : bytes
  const { unitsPerEm, ...measures } = measure(font)
  const tables = tablesOf(font)
  const { offset = 0, length = 0 } = tables.get('cmap') ?? {}
  const map = font.subarray(offset, offset + length)
  const replaced = {
    name: nameTable(name),
    cmap: withWholeMap(map),
    hhea: withHeights(font, tables.get('hhea'), 4, 0, -unitsPerEm),
    'OS/2': withHeights(font, tables.get('OS/2'), 74, 0, unitsPerEm),
  }
  // Films that are being made read whatever lies in the folder.
  const draft = `${folder}-${name}`
  await writeFile(draft, withTables(font, replaced))
  await onceFree(() => rename(draft, path.join(folder, `${name}.ttf`)))
  const glyphOf = glyphFinder(map)
  const widthOf = glyphWidths(font, tables)
  return {
    name,
    ...measures,
    has: (codePoint) => glyphOf(codePoint) !== 0,
    widthOf: (text) =>
      Array.from(text, (character) => widthOf(glyphOf(character.codePointAt(0) as number) ?? 0)).reduce(
        (sum, width) => sum + width / unitsPerEm,
        0,
      ),
  }
}
