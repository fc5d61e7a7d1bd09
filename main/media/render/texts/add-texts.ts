// Prepares the texts of a film: the script that places them and the pictures of their emoji, in the film's work folder.
import { writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { VariantTextClip } from '../../../../common/records/variant'
import { layoutTextClip } from '../../../../common/text/layout'
import { frameWindow, quoteFilterValue } from '../filter-graph'
import type { Stage } from '../stage'
import { type EmojiLayer, EmojiLayers } from './emoji-layers'
import type { FilmFonts } from './film-fonts'
import { placeText } from './place-text'
import { type TimedText, textScript } from './text-script'

export interface FilmTexts {
  /** Draws all letters; a film without any has none. */
  filter?: string
  /**
   * Can be empty beside a filter, but is never filled without one, since emoji come only from
   * texts that were placed.
   */
  emoji: EmojiLayer[]
}

export async function prepareTexts(
  clips: readonly VariantTextClip[],
  stage: Stage,
  folder: string,
  fonts: FilmFonts,
): Promise<FilmTexts> {
  const { profile, duration } = stage
  const emoji = new EmojiLayers(folder)
  const texts: TimedText[] = []
  for (const clip of clips) {
    const window = frameWindow(clip.timelineStart, clip.timelineDuration, duration, profile.fps)
    // Skipped before any font is looked up, so a clip that isn't seen can't fail the film for want
    // of a font.
    if (!window || !clip.text?.trim() || clip.style?.hidden) continue
    const layout = layoutTextClip(clip)
    const main = await fonts.find(layout.paint, clip.text)
    const keyword = layout.keyword && (await fonts.find(layout.keyword, clip.text))
    const text = placeText(layout, clip.emoji ?? [], { main, keyword }, stage)
    // Runs are cut by font before emoji are added, because the place of an emoji depends on the
    // widths of the runs before it, measured in their final fonts. Flattening keeps their order.
    for (const line of text.lines) line.runs = (await Promise.all(line.runs.map((run) => fonts.complete(run)))).flat()
    texts.push({ text, window })
    await emoji.add(text, window)
  }
  // No script is written here, so the caller gets no filter that would name a file that doesn't
  // exist.
  if (!texts.length) return { emoji: [] }
  const script = path.join(folder, 'texts.ass')
  await writeFile(script, textScript(texts, profile))
  // The filter holds only paths: the script and the fonts must stay in their folders until FFmpeg
  // has read them. Quoting keeps characters such as a drive's colon from splitting the arguments.
  const filter = `ass=filename=${quoteFilterValue(script)}:fontsdir=${quoteFilterValue(fonts.folder)}`
  return { filter, emoji: await emoji.finish() }
}
