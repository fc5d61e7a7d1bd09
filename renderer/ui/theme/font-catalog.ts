/*
 * Lists the fonts that a user can pick and finds one by its family name. Two builders make the
 * entries: one for fonts expected on the system, one for fonts whose file comes with the
 * application. The source they set tells the font loader whether there is a file to fetch. A
 * family that is not in the list still gives an entry, so callers need no case for a missing font.
 */
import { OWN_FONT_FILES, type OwnFontFamily } from '../../../common/text/own-fonts'

export interface FontEntry {
  id: string
  label: string
  /** Stored in project documents; the key of every lookup. */
  family: string
  /**
   * The value for a CSS font-family, with a generic fallback. It is not a key: lookups compare the
   * bare family.
   */
  cssFamily: string
  source: 'platform' | 'bundled'
  /**
   * Set for bundled fonts only; the loader treats an entry without it as ready.
   */
  assetUrl?: string
  licenseLabel: string
}

type Generic = 'sans-serif' | 'serif' | 'monospace'

/**
 * The four listed names go unquoted and all others quoted: Arial gives Arial, sans-serif, while
 * PingFang SC gives "PingFang SC", sans-serif. The name is not escaped, so it must not contain a
 * double quote.
 */
const stack = (family: string, generic: Generic) =>
  `${/^(?:Arial|Calibri|Cambria|Consolas)$/.test(family) ? family : `"${family}"`}, ${generic}`

const system = (id: string, label: string, family: string, generic: Generic, licenseLabel: string): FontEntry => ({
  id,
  label,
  family,
  cssFamily: stack(family, generic),
  source: 'platform',
  licenseLabel,
})

/**
 * The family has to be a key of OWN_FONT_FILES, which the type enforces, because the file name is
 * looked up there. The URL is relative, so it resolves against the address of the page.
 */
const own = (id: string, label: string, family: OwnFontFamily, licenseLabel: string): FontEntry => ({
  id,
  label,
  family,
  cssFamily: stack(family, 'sans-serif'),
  source: 'bundled',
  assetUrl: `./fonts/${OWN_FONT_FILES[family]}`,
  licenseLabel,
})

const WINDOWS = 'Windows 系统字体'
const MAC = 'macOS 系统字体'
const SYSTEM = '系统字体'
const WENYUE = '文悦字库字体（非商用版）'

/** In the order of the font pickers. */
export const FONT_CATALOG: readonly FontEntry[] = [
  system('microsoft-yahei', '微软雅黑', 'Microsoft YaHei', 'sans-serif', WINDOWS),
  system('dengxian', '等线', 'DengXian', 'sans-serif', WINDOWS),
  system('simhei', '黑体', 'SimHei', 'sans-serif', WINDOWS),
  system('simsun', '宋体', 'SimSun', 'serif', WINDOWS),
  system('bahnschrift', 'Bahnschrift', 'Bahnschrift', 'sans-serif', WINDOWS),
  system('arial', 'Arial', 'Arial', 'sans-serif', WINDOWS),
  system('segoe-ui', 'Segoe UI', 'Segoe UI', 'sans-serif', SYSTEM),
  system('calibri', 'Calibri', 'Calibri', 'sans-serif', SYSTEM),
  system('cambria', 'Cambria', 'Cambria', 'serif', SYSTEM),
  system('consolas', 'Consolas', 'Consolas', 'monospace', SYSTEM),
  system('times-new-roman', 'Times New Roman', 'Times New Roman', 'serif', SYSTEM),
  system('pingfang-sc', '苹方', 'PingFang SC', 'sans-serif', MAC),
  system('hiragino-sans-gb', '冬青黑体简体中文', 'Hiragino Sans GB', 'sans-serif', MAC),
  system('noto-sans-sc', 'Noto Sans SC', 'Noto Sans SC', 'sans-serif', SYSTEM),
  own('wenyue-xinqingnian-w8', '文悦新青年体', 'WenYue XinQingNianTi', WENYUE),
  own('wenyue-houxiandai', '文悦后现代体', 'WenYue HouXianDaiTi', WENYUE),
  own('hy-youyanti', '汉仪悠然体', 'HYYouRanTiJ', '汉仪字库字体（内部名 HYYouRanTiJ）'),
]

/** An unknown family gives the catalogue's first entry. */
export function findFont(family: string): FontEntry {
  // The match is exact and on family, not on id or label: 'simsun' finds nothing and gives
  // Microsoft YaHei, while 'SimSun' finds its entry. Reordering the catalogue can therefore change
  // the fallback.
  return FONT_CATALOG.find((entry) => entry.family === family) ?? (FONT_CATALOG[0] as FontEntry)
}
