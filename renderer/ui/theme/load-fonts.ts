import type { MixProject } from '../../../common/records/mix-project'
import { FONT_CATALOG, type FontEntry, findFont } from './font-catalog'

const loads = new Map<string, Promise<boolean>>()

function isPresent(family: string): boolean {
  for (const face of document.fonts) {
    const name = face.family.trim().replace(/^["']|["']$/g, '')
    if (name === family) return true
  }
  return false
}

async function load({ family, label, assetUrl }: FontEntry): Promise<boolean> {
  const face = new FontFace(family, `url("${assetUrl}")`)
  // Added first: the page tells of new fonts only when one of its own loads, and measured texts wait for that.
  document.fonts.add(face)
  try {
    await face.load()
    await document.fonts.ready
    return true
  } catch (failure) {
    document.fonts.delete(face)
    console.warn(`[fonts] 随包字体加载失败：${label}（${assetUrl}）`, failure)
    return false
  }
}

/** Makes one of the application's own fonts usable; answers false when its file can't be loaded. Never rejects. */
export async function ensureBundledFont(entry: FontEntry): Promise<boolean> {
  if (entry.source !== 'bundled' || !entry.assetUrl || !('FontFace' in window)) return true
  const running = loads.get(entry.family)
  if (running) return running
  if (isPresent(entry.family)) return true
  const started = load(entry)
  loads.set(entry.family, started)
  const done = await started
  if (!done) loads.delete(entry.family)
  return done
}

/** Texts are broken into lines as they are measured, also those that nobody has seen yet. */
export async function loadFontsOf({ tracks, subtitleSettings }: MixProject): Promise<void> {
  const styles = [subtitleSettings?.keywordStyle, ...tracks.flatMap(({ clips }) => clips.map((clip) => clip.textStyle))]
  const families = new Set(styles.map((style) => style?.fontFamily ?? ''))
  await Promise.all([...families].map((family) => ensureBundledFont(findFont(family))))
}

/** Answers how many of the application's own fonts are usable. */
export async function preloadBundledFonts(): Promise<number> {
  const own = FONT_CATALOG.filter((entry) => entry.source === 'bundled')
  const loaded = await Promise.all(own.map(ensureBundledFont))
  return loaded.filter(Boolean).length
}
