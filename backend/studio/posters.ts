/*
 * Paints a poster from a photo, cards and lettering. The texts become an SVG that is rendered to a
 * PNG with a clear ground, and a single ffmpeg run lays the cards and then this PNG over the
 * photo. The PNG lies beside the target and is removed even when ffmpeg fails.
 */
import { rm, writeFile } from 'node:fs/promises'
import { renderAsync } from '@resvg/resvg-js'
import { escapeHtml } from '../base/page'
import type { Programs } from './programs'

export interface Poster {
  /** The picture that fills the ground. */
  photo: string
  /** Others, shown as cards on it. */
  cards?: string[]
  width: number
  height: number
  /** Headline, the line below it, badge; empty ones are left out. */
  texts: string[]
  /**
   * Colours the veil and the letters on the badge; `ink` colours the other texts and the badge
   * itself.
   */
  ground: string
  ink: string
  /** The whole photo on a plain ground, as shops want it. */
  plain?: boolean
}

const FONT = "'Noto Sans CJK SC', 'PingFang SC', 'Microsoft YaHei', sans-serif"

function lettering({ width, height, texts, ground, ink }: Poster): string {
  const [headline = '', line = '', badge = ''] = texts.map(escapeHtml)
  // Up to seven characters get width / 9; longer headlines shrink to fit 86 % of the width. At a
  // width of 1080, twelve characters get 77.4.
  const size = Math.min(width / 9, (width * 0.86) / Math.max(4, [...headline].length))
  const text = (content: string, y: number, fontSize: number, weight: number) =>
    `<text x="${width * 0.07}" y="${y}" font-family="${FONT}" font-size="${fontSize}" font-weight="${weight}" fill="${ink}">${content}</text>`
  // One font size for each character and 1.6 more for the rounded ends: two characters at a width
  // of 1000 make 162.
  const badgeWidth = width * 0.045 * ([...badge].length + 1.6)
  const mark = `<rect x="${width * 0.07}" y="${height * 0.055}" width="${badgeWidth}" height="${width * 0.085}" rx="${width * 0.0425}" fill="${ink}"/><text x="${width * 0.07 + badgeWidth / 2}" y="${height * 0.055 + width * 0.059}" font-family="${FONT}" font-size="${width * 0.045}" font-weight="700" text-anchor="middle" fill="${ground}">${badge}</text>`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">
<defs><linearGradient id="veil" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${ground}" stop-opacity="0"/><stop offset="0.7" stop-color="${ground}" stop-opacity="0.82"/><stop offset="1" stop-color="${ground}" stop-opacity="0.95"/></linearGradient></defs>
${headline || line ? `<rect y="${height * 0.55}" width="${width}" height="${height * 0.45}" fill="url(#veil)"/>` : ''}
${text(headline, height * 0.87, size, 900)}
${text(line, height * 0.87 + width * 0.075, width * 0.042, 400)}
${badge ? mark : ''}
</svg>`
}

export async function paintPoster(programs: Programs, poster: Poster, target: string): Promise<void> {
  const { photo, cards = [], width, height, plain } = poster
  const letters = `${target}.letters.png`
  await writeFile(letters, (await renderAsync(lettering(poster))).asPng())
  // A plain poster fits the whole photo into 84 % of each side and centres it on white, as -1
  // tells `pad` to do. Otherwise the photo covers the ground and is cropped.
  const fill = plain
    ? `scale=${width * 0.84}:${height * 0.84}:force_original_aspect_ratio=decrease,pad=${width}:${height}:-1:-1:white`
    : `scale=${width}:${height}:force_original_aspect_ratio=increase:flags=lanczos,crop=${width}:${height}`
  const graph = [`[0:v]${fill}[ground0]`]
  // Photo and letters are inputs 0 and 1, so cards begin at 2. Each overlay takes the last ground
  // and names the next. On 1080 by 1920 a card has a side of 324, and the first two stand at y 96
  // and 458.88.
  for (const [index] of cards.entries()) {
    const side = Math.round(Math.min(width, height) * 0.3)
    const x = width - side * 1.15
    const y = height * 0.05 + index * side * 1.12
    graph.push(
      `[${index + 2}:v]scale=${side}:${side}:force_original_aspect_ratio=increase,crop=${side}:${side},pad=iw+10:ih+10:5:5:white[card${index}]`,
      `[ground${index}][card${index}]overlay=${x}:${y}[ground${index + 1}]`,
    )
  }
  // The letters come last so that no card hides them; without cards this reads ground0.
  graph.push(`[ground${cards.length}][1:v]overlay`)
  const inputs = [photo, letters, ...cards].flatMap((file) => ['-i', file])
  try {
    await programs.ffmpeg([...inputs, '-filter_complex', graph.join(';'), '-frames:v', '1', target])
  } finally {
    await rm(letters, { force: true })
  }
}
