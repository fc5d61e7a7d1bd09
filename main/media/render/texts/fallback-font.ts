// Characters that a text's own font lacks, such as emoji, come from another font, as they do in browsers.
import { existsSync } from 'node:fs'
import path from 'node:path'
import { splitSubtitleGraphemes } from '../../../../common/text/keywords'
import { fontFileHasGlyph } from '../../fonts/font-file'
import { runProgram } from '../../start-program'
import type { FilmFont } from './film-font'

const WINDOWS = ['seguiemj.ttf', 'seguisym.ttf', 'msyh.ttc', 'simsunb.ttf', 'malgun.ttf', 'LeelawUI.ttf']
const MAC = ['Apple Symbols.ttf', 'Supplemental/Arial Unicode.ttf', 'Hiragino Sans GB.ttc']

async function candidates(codePoint: number): Promise<string[]> {
  if (process.platform === 'win32')
    return WINDOWS.map((name) => path.join(process.env.WINDIR || 'C:\\Windows', 'Fonts', name))
  if (process.platform === 'darwin') return MAC.map((name) => path.join('/System/Library/Fonts', name))
  // Pictures, which colour fonts hold, can't be drawn as letters.
  const pattern = `:charset=${codePoint.toString(16)}:outline=true:color=false`
  const { stdout } = await runProgram('fc-match', ['-f', '%{file}', '--', pattern]).catch(() => ({ stdout: '' }))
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

/** Stands for what no font has, about as wide as an emoji: a gap is better than an empty box. */
const GAP = '   '

export interface FontPiece {
  text: string
  /** The file that has the characters; absent where the text's own font does. */
  fallback?: string
}

/** Whole graphemes stay together, so that the parts of an emoji are not drawn one by one. */
export async function splitByFont(text: string, font: FilmFont): Promise<FontPiece[]> {
  const pieces: FontPiece[] = []
  for (const grapheme of splitSubtitleGraphemes(text)) {
    const codePoint = grapheme.codePointAt(0) as number
    const fallback = font.has(codePoint) ? undefined : await fallbackFor(codePoint)
    const shown = fallback || font.has(codePoint) ? grapheme : GAP
    const last = pieces.at(-1)
    if (last && last.fallback === fallback) last.text += shown
    else pieces.push({ text: shown, fallback })
  }
  return pieces
}
