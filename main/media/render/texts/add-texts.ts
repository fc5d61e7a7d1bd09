// Prepares the texts of a film: their fonts and the script that places them, in the film's work folder.
import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { VariantTextClip } from '../../../../common/records/variant'
import { resolveSubtitleFontFile } from '../../fonts/subtitle-fonts'
import { frameWindow, quoteFilterValue } from '../filter-graph'
import type { Stage } from '../stage'
import { splitByFont } from './fallback-font'
import { type FilmFont, writeFilmFont } from './film-font'
import { type PaintedRun, placeText } from './place-text'
import { layoutText } from './text-layout'
import type { Paint } from './text-paint'
import { type TimedText, textScript } from './text-script'

const NO_FONT = '未找到可用字体文件，无法用项目内 FFmpeg 合成字幕'

/** Copies of whole fonts, of no use once the film is made or has failed. */
export const fontFolderOf = (workFolder: string): string => path.join(workFolder, 'fonts')

/** Each font file is prepared once for a film. */
class FilmFonts {
  readonly #fonts = new Map<string, Promise<FilmFont>>()
  constructor(private readonly folder: string) {}

  open(file: string): Promise<FilmFont> {
    const font = this.#fonts.get(file) ?? writeFilmFont(file, `film-text-${this.#fonts.size}`, this.folder)
    this.#fonts.set(file, font)
    return font
  }

  async find({ fontFamily, bold, italic }: Paint, text: string): Promise<FilmFont> {
    const file = await resolveSubtitleFontFile(fontFamily, bold, italic, text)
    if (!file) throw new Error(NO_FONT)
    return this.open(file)
  }

  /** The run again, cut where its font lacks characters that another has. */
  async complete(run: PaintedRun): Promise<PaintedRun[]> {
    const pieces = await splitByFont(run.text, run.font)
    const fonts = await Promise.all(pieces.map(({ fallback }) => (fallback ? this.open(fallback) : run.font)))
    return pieces.map(({ text }, index) => ({ ...run, text, font: fonts[index] as FilmFont }))
  }
}

/** The filter that draws all texts, or nothing when none is ever seen. */
export async function prepareTexts(
  clips: readonly VariantTextClip[],
  stage: Stage,
  folder: string,
): Promise<string | undefined> {
  const { profile, duration } = stage
  const fontFolder = fontFolderOf(folder)
  const fonts = new FilmFonts(fontFolder)
  const texts: TimedText[] = []
  for (const clip of clips) {
    const window = frameWindow(clip.timelineStart, clip.timelineDuration, duration, profile.fps)
    if (!window || !clip.text?.trim() || clip.style?.hidden) continue
    await mkdir(fontFolder, { recursive: true })
    const layout = layoutText(clip)
    const main = await fonts.find(layout.paint, clip.text)
    const keyword = layout.keyword && (await fonts.find(layout.keyword, clip.text))
    const text = placeText(clip, layout, { main, keyword }, stage)
    for (const line of text.lines) line.runs = (await Promise.all(line.runs.map((run) => fonts.complete(run)))).flat()
    texts.push({ text, window })
  }
  if (!texts.length) return
  const script = path.join(folder, 'texts.ass')
  await writeFile(script, textScript(texts, profile))
  return `ass=filename=${quoteFilterValue(script)}:fontsdir=${quoteFilterValue(fontFolder)}`
}
