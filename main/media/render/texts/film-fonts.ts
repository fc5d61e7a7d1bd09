// The fonts of the texts of one batch of films, prepared when the first text needs them.

import type { Paint } from '../../../../common/text/paint'
import { resolveSubtitleFontFile } from '../../fonts/subtitle-fonts'
import { splitByFont } from './fallback-font'
import { type FilmFont, writeFilmFont } from './film-font'
import type { PaintedRun } from './placed-text'

const NO_FONT = '未找到可用字体文件，无法用项目内 FFmpeg 合成字幕'

export class FilmFonts {
  readonly #fonts = new Map<string, Promise<FilmFont>>()
  #named = 0

  /** Holds copies of whole fonts, and nothing else. */
  constructor(readonly folder: string) {}

  #open(file: string): Promise<FilmFont> {
    const known = this.#fonts.get(file)
    if (known) return known
    const font = writeFilmFont(file, `film-text-${this.#named++}`, this.folder)
    this.#fonts.set(file, font)
    // The next film tries again.
    font.catch(() => this.#fonts.delete(file))
    return font
  }

  async find({ fontFamily, bold, italic }: Paint, text: string): Promise<FilmFont> {
    const file = await resolveSubtitleFontFile(fontFamily, bold, italic, text)
    if (!file) throw new Error(NO_FONT)
    return this.#open(file)
  }

  /** The run again, cut where its font lacks characters that another has. */
  async complete(run: PaintedRun): Promise<PaintedRun[]> {
    if (run.emoji) return [run]
    const pieces = await splitByFont(run.text, run.font)
    const fonts = await Promise.all(pieces.map(({ fallback }) => (fallback ? this.#open(fallback) : run.font)))
    return pieces.map(({ text }, index) => ({ ...run, text, font: fonts[index] as FilmFont }))
  }
}
