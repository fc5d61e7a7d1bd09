// Emoji in colour are pictures that lie over the film, in gaps that the letters leave for them.
import { writeFile } from 'node:fs/promises'
import path from 'node:path'
import { splitSubtitleGraphemes } from '../../../../common/keyword-runs'
import type { EmojiPicture } from '../../../../common/records/variant'
import type { FrameWindow } from '../filter-graph'
import type { PaintedRun, PlacedLine, PlacedText } from './place-text'
import { type Point, turn } from './script-syntax'

const PNG_ADDRESS = 'data:image/png;base64,'

/** In pixels of the film. */
export interface EmojiLayer {
  file: string
  width: number
  height: number
  centre: Point
  rotation: number
  opacity: number
  window: FrameWindow
}

/** The run again, with each emoji that has a picture as a run of its own. */
export function separateEmoji(run: PaintedRun, pictures: readonly EmojiPicture[]): PaintedRun[] {
  if (!pictures.length) return [run]
  const runs: PaintedRun[] = []
  for (const text of splitSubtitleGraphemes(run.text)) {
    const emoji = pictures.find((picture) => picture.text === text && picture.url.startsWith(PNG_ADDRESS))
    const last = runs.at(-1)
    if (emoji || !last || last.emoji) runs.push({ ...run, text, emoji })
    else last.text += text
  }
  return runs
}

/** In pixels of the film, with the spacing behind each letter. */
function widthOf({ text, font, paint, emoji }: PaintedRun, { scale, letterSpacing }: PlacedText): number {
  const fontSize = paint.fontSize * scale
  if (emoji) return emoji.advance * fontSize + letterSpacing
  return font.widthOf(text) * fontSize + letterSpacing * Array.from(text).length
}

function* lineEmoji(line: PlacedLine, text: PlacedText) {
  const widths = line.runs.map((run) => widthOf(run, text))
  const whole = widths.reduce((sum, width) => sum + width, 0)
  let start = text.anchorX - { left: 0, center: whole / 2, right: whole }[text.align]
  for (const [index, { emoji, paint }] of line.runs.entries()) {
    if (emoji) yield { emoji, start, fontSize: paint.fontSize * text.scale }
    start += widths[index] as number
  }
}

/** Writes the pictures of all emoji into the folder, each once. */
export class EmojiFiles {
  readonly #files = new Map<string, string>()
  constructor(private readonly folder: string) {}

  async #fileOf({ url }: EmojiPicture): Promise<string> {
    const known = this.#files.get(url)
    if (known) return known
    const file = path.join(this.folder, `emoji-${this.#files.size}.png`)
    this.#files.set(url, file)
    await writeFile(file, url.slice(PNG_ADDRESS.length), 'base64')
    return file
  }

  async layersOf(text: PlacedText, window: FrameWindow): Promise<EmojiLayer[]> {
    const { rotation, opacity } = text
    const layers: EmojiLayer[] = []
    for (const line of text.lines)
      for (const { emoji, start, fontSize } of lineEmoji(line, text)) {
        const { left, top, width, height } = emoji
        const centre = { x: start + (left + width / 2) * fontSize, y: line.baseline + (top + height / 2) * fontSize }
        layers.push({
          file: await this.#fileOf(emoji),
          width: width * fontSize,
          height: height * fontSize,
          centre: turn(centre, rotation, text.centre),
          ...{ rotation, opacity, window },
        })
      }
    return layers
  }
}
