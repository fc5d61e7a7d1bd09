// Emoji in colour are pictures that lie over the film, in gaps that the letters leave for them.
import { writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { EmojiPicture } from '../../../../common/records/variant'
import { splitSubtitleGraphemes } from '../../../../common/text/keywords'
import type { FrameWindow } from '../filter-graph'
import type { PaintedRun, PlacedLine, PlacedText } from './placed-text'
import { type Point, turn } from './script-syntax'

const PNG_ADDRESS = 'data:image/png;base64,'

interface Look {
  /** In pixels of the film. */
  width: number
  height: number
  rotation: number
  opacity: number
}
interface Occurrence {
  /** Name of the picture's file. */
  file: string
  centre: Point
  window: FrameWindow
}
/** Emoji that look alike but for their picture and are seen one after the other: so the film needs few layers. */
export interface EmojiLayer extends Look {
  /** Lists the pictures for FFmpeg, one for each change. */
  list: string
  /** From when each of them is shown. */
  changes: number[]
  occurrences: Occurrence[]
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

/** Gathers the emoji of one film, whose pictures it writes into the folder. */
export class EmojiLayers {
  readonly #files = new Map<string, { file: string; size: string }>()
  readonly #layers = new Map<string, Omit<EmojiLayer, 'list' | 'changes'>[]>()
  constructor(private readonly folder: string) {}

  async #write({ url }: EmojiPicture) {
    const known = this.#files.get(url)
    if (known) return known
    const png = Buffer.from(url.slice(PNG_ADDRESS.length), 'base64')
    // A PNG tells its width and height at this place.
    const written = { file: `emoji-${this.#files.size}.png`, size: png.toString('hex', 16, 24) }
    this.#files.set(url, written)
    await writeFile(path.join(this.folder, written.file), png)
    return written
  }

  async add(text: PlacedText, window: FrameWindow): Promise<void> {
    const { rotation, opacity } = text
    for (const line of text.lines)
      for (const { emoji, start, fontSize } of lineEmoji(line, text)) {
        const [width, height] = [emoji.width * fontSize, emoji.height * fontSize]
        const centre = {
          x: start + emoji.left * fontSize + width / 2,
          y: line.baseline + emoji.top * fontSize + height / 2,
        }
        const { file, size } = await this.#write(emoji)
        const occurrence = { file, centre: turn(centre, rotation, text.centre), window }
        this.#place({ width, height, rotation, opacity }, size, occurrence)
      }
  }

  #place(look: Look, pictureSize: string, occurrence: Occurrence): void {
    const key = JSON.stringify([look, pictureSize])
    const alike = this.#layers.get(key) ?? []
    this.#layers.set(key, alike)
    const isFree = ({ occurrences }: { occurrences: Occurrence[] }) =>
      occurrences.every(({ window }) => window.to <= occurrence.window.from || window.from >= occurrence.window.to)
    const free = alike.find(isFree)
    if (free) free.occurrences.push(occurrence)
    else alike.push({ ...look, occurrences: [occurrence] })
  }

  async finish(): Promise<EmojiLayer[]> {
    const layers = [...this.#layers.values()].flat()
    return Promise.all(
      layers.map(async (layer, index) => {
        const occurrences = layer.occurrences.toSorted((one, other) => one.window.from - other.window.from)
        const list = path.join(this.folder, `emoji-${index}.txt`)
        const changed = occurrences.filter(({ file }, at) => file !== occurrences[at - 1]?.file)
        await writeFile(list, changed.map(({ file }) => `file ${file}\n`).join(''))
        return { ...layer, occurrences, list, changes: changed.map(({ window }) => Math.max(0, window.from)) }
      }),
    )
  }
}
