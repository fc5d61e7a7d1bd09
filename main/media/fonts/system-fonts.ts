// Where Windows and macOS keep the fonts that texts can be set in.
import path from 'node:path'
import type { Host } from '../ffmpeg-path'

export const CJK_FALLBACK_FONT_FAMILY = 'Microsoft YaHei'

const WINDOWS_FONT_FILES: Record<string, string[]> = {
  'Microsoft YaHei': ['msyh.ttc', 'msyh.ttf'],
  DengXian: ['Deng.ttf', 'Dengl.ttf'],
  SimHei: ['simhei.ttf'],
  SimSun: ['simsun.ttc', 'simsun.ttf'],
  Bahnschrift: ['bahnschrift.ttf'],
  Arial: ['arial.ttf'],
  'Segoe UI': ['segoeui.ttf'],
  Calibri: ['calibri.ttf'],
  Cambria: ['cambria.ttc', 'cambria.ttf'],
  Consolas: ['consola.ttf'],
  'Times New Roman': ['times.ttf'],
  'Noto Sans SC': ['NotoSansSC-VF.ttf'],
}

const MAC_SYSTEM = '/System/Library/Fonts'
const MAC_CJK_FALLBACKS = [
  `${MAC_SYSTEM}/Hiragino Sans GB.ttc`,
  `${MAC_SYSTEM}/STHeiti Medium.ttc`,
  `${MAC_SYSTEM}/STHeiti Light.ttc`,
  `${MAC_SYSTEM}/Supplemental/Songti.ttc`,
  `${MAC_SYSTEM}/Supplemental/Arial Unicode.ttf`,
  '/Library/Fonts/Arial Unicode.ttf',
]
const MAC_FONT_FILES: Record<string, string[]> = {
  'PingFang SC': [`${MAC_SYSTEM}/PingFang.ttc`, `${MAC_SYSTEM}/Supplemental/PingFang.ttc`],
  'Noto Sans SC': [`${MAC_SYSTEM}/Supplemental/NotoSansSC-Regular.otf`],
  SimSun: [`${MAC_SYSTEM}/Supplemental/Songti.ttc`],
  Arial: ['/Library/Fonts/Arial.ttf', `${MAC_SYSTEM}/Supplemental/Arial.ttf`],
  'Times New Roman': ['/Library/Fonts/Times New Roman.ttf', `${MAC_SYSTEM}/Supplemental/Times New Roman.ttf`],
  'Segoe UI': ['/Library/Fonts/Segoe UI.ttf', `${MAC_SYSTEM}/Supplemental/Arial.ttf`],
}

export interface FontFace {
  family: string
  bold: boolean
  italic: boolean
}

function windowsFiles({ family, bold, italic }: FontFace): string[] {
  const usual = WINDOWS_FONT_FILES[family] ?? WINDOWS_FONT_FILES[CJK_FALLBACK_FONT_FAMILY] ?? []
  if (family !== CJK_FALLBACK_FONT_FAMILY) return usual
  if (bold) return ['msyhbd.ttc', ...usual]
  return italic ? ['msyhl.ttc', ...usual] : usual
}

/** Files that may hold the family, best first. */
export function systemFontCandidates(face: FontFace, { platform, env }: Host = process): string[] {
  if (platform !== 'win32') return [...(MAC_FONT_FILES[face.family] ?? []), ...MAC_CJK_FALLBACKS]
  const folder = path.win32.join(env.WINDIR || 'C:\\Windows', 'Fonts')
  return windowsFiles(face).map((name) => path.win32.join(folder, name))
}
