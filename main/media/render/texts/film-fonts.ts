// The fonts of the texts of one batch of films, prepared when the first text needs them.
import { resolveSubtitleFontFile } from '../../fonts/subtitle-fonts'
import { cleanupWorkDir, ensureFontDir } from '../../work-folders'
import { splitByFont } from './fallback-font'
import { type FilmFont, writeFilmFont } from './film-font'
import type { PaintedRun } from './place-text'
import type { Paint } from './text-paint'

const NO_FONT = '未找到可用字体文件，无法用项目内 FFmpeg 合成字幕'

export class FilmFonts {
  readonly #fonts = new Map<string, Promise<FilmFont>>()
  #folder: Promise<string> | undefined

  /** Copies of whole fonts. */
  get folder(): Promise<string> {
    this.#folder ??= ensureFontDir()
    return this.#folder
  }

  async #prepare(file: string, name: string): Promise<FilmFont> {
    return writeFilmFont(file, name, await this.folder)
  }

  #open(file: string): Promise<FilmFont> {
    const font = this.#fonts.get(file) ?? this.#prepare(file, `film-text-${this.#fonts.size}`)
    this.#fonts.set(file, font)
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

  async remove(): Promise<void> {
    await cleanupWorkDir(await this.#folder)
  }
}
