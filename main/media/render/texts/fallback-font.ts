// Characters that a text's own font lacks, such as emoji, come from another font, as they do in browsers.
import { execFile } from 'node:child_process'
import { existsSync } from 'node:fs'
import path from 'node:path'
import { promisify } from 'node:util'
import { splitSubtitleGraphemes } from '../../../../common/keyword-runs'
import { fontFileHasGlyph } from '../../fonts/font-file'

const WINDOWS = ['seguiemj.ttf', 'seguisym.ttf', 'msyh.ttc', 'simsunb.ttf', 'LeelawUI.ttf', 'Nirmala.ttc', 'malgun.ttf']
const MAC = [
  'Apple Symbols.ttf',
  'Supplemental/Arial Unicode.ttf',
  'Hiragino Sans GB.ttc',
  'Supplemental/STIXTwoMath.otf',
  'LastResort.otf',
]

const run = promisify(execFile)

async function candidates(codePoint: number): Promise<string[]> {
  if (process.platform === 'win32')
    return WINDOWS.map((name) => path.join(process.env.WINDIR || 'C:\\Windows', 'Fonts', name))
  if (process.platform === 'darwin') return MAC.map((name) => path.join('/System/Library/Fonts', name))
  // Pictures, which colour fonts hold, can't be drawn as letters.
  const pattern = `:charset=${codePoint.toString(16)}:outline=true:color=false`
  const { stdout } = await run('fc-match', ['-f', '%{file}', '--', pattern]).catch(() => ({ stdout: '' }))
  return [stdout]
}

const found = new Map<number, Promise<string | undefined>>()

async function findFont(codePoint: number): Promise<string | undefined> {
  const files = await candidates(codePoint)
  return files.find((file) => existsSync(file) && fontFileHasGlyph(file, codePoint))
}

function fallbackFor(codePoint: number): Promise<string | undefined> {
  const file = found.get(codePoint) ?? findFont(codePoint)
  found.set(codePoint, file)
  return file
}

/** Fonts that were chosen for a text have its letters and its Chinese characters. */
const COMMON = /^[\x20-\x7e\u3000-\u303f\u4e00-\u9fff\uff00-\uffef]+$/

export interface FontPiece {
  text: string
  /** Of the font that has the characters; absent where the text's own does, or where none was found. */
  fallback?: string
}

/** Whole graphemes stay together, so that the parts of an emoji are not drawn one by one. */
export async function splitByFont(text: string, fontFile: string): Promise<FontPiece[]> {
  if (COMMON.test(text)) return [{ text }]
  const pieces: FontPiece[] = []
  for (const grapheme of splitSubtitleGraphemes(text)) {
    const codePoint = grapheme.codePointAt(0) as number
    const missing = !COMMON.test(grapheme) && fontFileHasGlyph(fontFile, codePoint) === false
    const fallback = missing ? await fallbackFor(codePoint) : undefined
    const last = pieces.at(-1)
    if (last && last.fallback === fallback) last.text += grapheme
    else pieces.push({ text: grapheme, fallback })
  }
  return pieces
}
