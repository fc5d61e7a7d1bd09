import { writeFile } from 'node:fs/promises'
import path from 'node:path'
import { renderAsync } from '@resvg/resvg-js'
import { projectFolder } from '../programs'

// The one that the set-up brings on every system; to look through all that a machine has takes longer than the drawing.
const FONT = path.join(projectFolder, 'resources/fonts/WenYue-XinQingNianTi-NC-W8.ttf')

/** Turns a drawing into a PNG picture with a transparent ground. */
export async function paint(svg: string, target: string): Promise<void> {
  const picture = await renderAsync(svg, { font: { loadSystemFonts: false, fontFiles: [FONT] } })
  await writeFile(target, picture.asPng())
}
