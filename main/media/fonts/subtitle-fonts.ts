// Turns the font family of a text into the file that FFmpeg draws it with.
import { existsSync } from 'node:fs'
import path from 'node:path'
import { ownFontFile } from '../../../common/text/own-fonts'
import { writeAppLog } from '../../core/app-log'
import { resourceFolders } from '../../core/resource-folders'
import { fontFileSupportsCjk, isValidFontFile } from './font-file'
import { findLinuxFont } from './linux-fonts'
import { CJK_FALLBACK_FONT_FAMILY, type FontFace, systemFontCandidates } from './system-fonts'

const LATIN_ONLY_FONT_FAMILIES = [
  'Bahnschrift',
  'Arial',
  'Segoe UI',
  'Calibri',
  'Cambria',
  'Consolas',
  'Times New Roman',
]
const CJK_CHAR_RE =
  /[\u2E80-\u2FFF\u3000-\u303F\u3040-\u30FF\u3400-\u4DBF\u4E00-\u9FFF\uF900-\uFAFF\uFE30-\uFE4F\uFF00-\uFFEF]/

export const hasCjkCharacters = (text: string): boolean => CJK_CHAR_RE.test(text)

/** Fonts without Chinese glyphs would draw empty boxes. */
export const resolveFontFamilyForText = (family: string | undefined, text: string): string | undefined =>
  family && LATIN_ONLY_FONT_FAMILIES.includes(family) && hasCjkCharacters(text) ? CJK_FALLBACK_FONT_FAMILY : family

/** The file of a font that comes with the application; undefined for other families. */
export function resolveBundledFontFile(family?: string): string | undefined {
  const name = ownFontFile(family)
  if (!name) return
  const places = resourceFolders().map((folder) => path.join(folder, 'fonts', name))
  const found = places.find((place) => existsSync(place))
  const advice = '请重新安装客户端，或把字体文件放回 resources/fonts/。'
  if (!found) throw new Error(`随包字体文件缺失：${places[0]}。${advice}`)
  if (!isValidFontFile(found)) throw new Error(`随包字体文件损坏：${found}。${advice}`)
  return found
}

async function resolveSystemFontFile(face: FontFace): Promise<string | undefined> {
  const found = systemFontCandidates(face).find((file) => existsSync(file))
  return found ?? (process.platform === 'linux' ? findLinuxFont(face) : undefined)
}

const log = (level: 'info' | 'warn', message: string, data: object) =>
  writeAppLog({ level, scope: 'subtitle-font', message, data })
const loggedSubtitleFonts = new Set<string>()

/** Fails when a font of the application is missing or damaged; undefined when the system has none. */
export async function resolveSubtitleFontFile(
  family: string | undefined,
  bold: boolean,
  italic: boolean,
  text: string,
): Promise<string | undefined> {
  const requested = family ?? null
  const used = resolveFontFamilyForText(family, text)
  const systemFont = (name: string) => resolveSystemFontFile({ family: name, bold, italic })
  let file = resolveBundledFontFile(used) ?? (await systemFont(used ?? CJK_FALLBACK_FONT_FAMILY))
  if (file && hasCjkCharacters(text) && fontFileSupportsCjk(file) === false) {
    const fallbackFile = await systemFont(CJK_FALLBACK_FONT_FAMILY)
    if (fallbackFile && fallbackFile !== file) {
      log('warn', '字幕字体缺中文字形，已回退系统中文', { requested, used: used ?? null, file, fallbackFile })
      file = fallbackFile
    }
  }
  if (file && !loggedSubtitleFonts.has(file)) {
    loggedSubtitleFonts.add(file)
    log('info', '导出字幕字体', { requested, used: used ?? null, file, cjkFallback: used !== family })
  }
  return file
}
