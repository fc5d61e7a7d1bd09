/*
 * Checks the reading and the choice of fonts with character maps built by hand, tiny fake font
 * files and, on Linux, the fonts that are installed. Each test starts with a fresh desktop, whose
 * userData folder takes the files written here, and with an emptied log mock. Windows and macOS
 * are passed in as plain values, so their lists can be tested on other systems. The Linux test
 * runs fontconfig and FFmpeg themselves and needs both, along with the Noto CJK and DejaVu fonts.
 */
import { execFileSync } from 'node:child_process'
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import type { MemoryDesktop } from '../../../platform/memory'
import { writeAppLog } from '../../core/app-log'
import { freshDesktop } from '../../testing/test-clips'
import { runFfmpegBuffered } from '../run-ffmpeg'
import { cmap4HasGlyph, cmap12HasGlyph, fontFileHasGlyph, fontFileSupportsCjk } from './font-file'
import { resolveBundledFontFile, resolveFontFamilyForText, resolveSubtitleFontFile } from './subtitle-fonts'
import { systemFontCandidates } from './system-fonts'

vi.mock('../../core/app-log', () => ({ writeAppLog: vi.fn() }))

let desktop: MemoryDesktop
beforeEach(() => {
  desktop = freshDesktop()
  vi.mocked(writeAppLog).mockClear()
})

/**
 * Big-endian, like the font tables. The masks also take negative values: -0x40 becomes FF C0.
 */
const words = (...values: number[]) =>
  Buffer.concat(values.map((value) => Buffer.from([(value >> 8) & 255, value & 255])))

test('character maps of both formats', () => {
  // Segments 0x41-0x43 by delta, 0x4e2d-0x4e2e by glyph list (the second without a glyph), and the closing one.
  const map4 = words(
    ...[4, 44, 0, 6, 0, 0, 0, 0x43, 0x4e2e, 0xffff, 0, 0x41, 0x4e2d, 0xffff, -0x40, 0, 1, 0, 4, 0, 7, 0],
  )
  // 0x43 gets glyph 0x43 - 0x40 = 3, 0x44 falls between two segments, and 0xffff plus its delta of
  // 1 wraps round to 0.
  const has4 = [0x41, 0x43, 0x44, 0x4e2d, 0x4e2e, 0xffff, 0x1f600].map((code) => cmap4HasGlyph(map4, code))
  expect(has4).toEqual([true, true, false, true, false, false, false])
  // 16 bytes of header and one group. The group starts at glyph 0, so its first character counts
  // as missing and the next one, with glyph 1, as drawn.
  const map12 = Buffer.alloc(28)
  map12.writeUInt16BE(12)
  for (const [place, value] of [1, 0x1f600, 0x1f602, 0].entries()) map12.writeUInt32BE(value, 12 + place * 4)
  const has12 = [0x1f600, 0x1f601, 0x1f603].map((code) => cmap12HasGlyph(map12, code))
  expect(has12).toEqual([false, true, false])
  // The last map is cut after 20 bytes: its header is whole, but with one group it needs 28.
  expect([cmap4HasGlyph(map12, 1), cmap12HasGlyph(map4, 1), cmap12HasGlyph(map12.subarray(0, 20), 1)]).toEqual([
    undefined,
    undefined,
    undefined,
  ])
})

test('files that can not tell', () => {
  const file = path.join(desktop.folders.userData, 'font.ttf')
  // The first is under the smallest size, the second has no known signature, and the third has a
  // good one but claims 9000 tables in 3000 bytes.
  for (const content of [
    Buffer.from('00010000', 'hex'),
    Buffer.alloc(5000),
    Buffer.concat([words(1, 0, 9000)], 3000),
  ]) {
    writeFileSync(file, content)
    expect(fontFileSupportsCjk(file)).toBeUndefined()
  }
  expect(fontFileHasGlyph('/no/such/font', 65)).toBeUndefined()
})

test('system fonts of Windows and macOS', () => {
  const windows = { platform: 'win32', arch: 'x64', env: { WINDIR: 'D:\\Win' } }
  const names = (family: string, bold = false, italic = false) =>
    systemFontCandidates({ family, bold, italic }, windows).map((file) => file.replace('D:\\Win\\Fonts\\', ''))
  expect(names('Microsoft YaHei', true, true)).toEqual(['msyhbd.ttc', 'msyh.ttc', 'msyh.ttf'])
  expect(names('Microsoft YaHei', false, true)[0]).toBe('msyhl.ttc')
  expect([names('Arial', true), names('Nobody')]).toEqual([['arial.ttf'], ['msyh.ttc', 'msyh.ttf']])
  const mac = systemFontCandidates(
    { family: 'PingFang SC', bold: false, italic: false },
    { ...windows, platform: 'darwin' },
  )
  expect([mac[0], mac[2], mac.length]).toEqual([
    '/System/Library/Fonts/PingFang.ttc',
    '/System/Library/Fonts/Hiragino Sans GB.ttc',
    8,
  ])
  const families = [
    ['Arial', 'Hi 你好'],
    ['Arial', 'Hi'],
    ['SimHei', '你好'],
    ['arial', '你好'],
    [undefined, '你好'],
  ] as const
  // Of these, Arial gives way just for the text with Chinese in it; the lower-case name is kept,
  // so the comparison minds the case.
  expect(families.map(([family, text]) => resolveFontFamilyForText(family, text))).toEqual([
    ...['Microsoft YaHei', 'Arial', 'SimHei', 'arial', undefined],
  ])
})

test('fonts of the application', () => {
  const resources = desktop.folders.userData
  desktop = freshDesktop({ packaged: true, folders: { resources } })
  const file = path.join(resources, 'fonts', 'HYYouRanTiJ.ttf')
  expect(resolveBundledFontFile('SimHei')).toBeUndefined()
  expect(() => resolveBundledFontFile('HYYouRanTiJ')).toThrow(`随包字体文件缺失：${file}。`)
  mkdirSync(path.dirname(file))
  writeFileSync(file, 'wOFF font')
  expect(() => resolveBundledFontFile('HYYouRanTiJ')).toThrow(`随包字体文件损坏：${file}。`)
  // Nine bytes are accepted, so the signature is checked here and not the glyphs.
  writeFileSync(file, 'OTTO font')
  expect(resolveBundledFontFile('HYYouRanTiJ')).toBe(file)
})

test.runIf(process.platform === 'linux')(
  'on Linux the Chinese font is found, with the letter forms of China',
  async () => {
    // The first one is who is named in the log.
    const regular = await resolveSubtitleFontFile('Arial', false, false, '你好')
    const [bold, again] = await Promise.all([
      resolveSubtitleFontFile('Microsoft YaHei', true, false, '你好'),
      resolveSubtitleFontFile(undefined, false, false, '你好'),
    ])
    // fc-scan writes a line for each font in a file, so a single line with index 0 shows that the
    // font stands alone and not in a collection.
    const face = (file?: string) =>
      execFileSync('fc-scan', ['-f', '%{family[0]}|%{style[0]}|%{index}\n', file ?? ''], { encoding: 'utf8' })
    expect([face(regular), face(bold), again]).toEqual([
      'Noto Sans CJK SC|Regular|0\n',
      'Noto Sans CJK SC|Bold|0\n',
      regular,
    ])
    expect(fontFileSupportsCjk(regular as string)).toBe(true)
    // One regular and one bold; the lookup without a family added none.
    expect(readdirSync(path.join(desktop.folders.userData, 'subtitle-fonts'))).toHaveLength(2)
    expect(vi.mocked(writeAppLog).mock.calls.map(([entry]) => entry)).toContainEqual({
      ...{ level: 'info', scope: 'subtitle-font', message: '导出字幕字体' },
      data: { requested: 'Arial', used: 'Microsoft YaHei', file: regular, cjkFallback: true },
    })
    // drawtext fails when it can't load the font, so the run itself is the check; the picture is
    // thrown away.
    const text = `drawtext=fontfile='${regular}':text=直骨:fontsize=40`
    await runFfmpegBuffered([
      '-v',
      'error',
      '-f',
      'lavfi',
      '-i',
      'color=s=99x60:d=0.04',
      '-vf',
      text,
      '-f',
      'null',
      '-',
    ])

    expect(await resolveSubtitleFontFile('DejaVu Sans', true, false, 'Hello')).toMatch(/DejaVuSans-Bold\.ttf$/)
    // DejaVu Sans has no glyphs for this text, so the Chinese font found at first comes back and a
    // warning is logged.
    expect(await resolveSubtitleFontFile('DejaVu Sans', false, false, '你好')).toBe(regular)
    expect(vi.mocked(writeAppLog).mock.lastCall?.[0]).toMatchObject({
      ...{ level: 'warn', message: '字幕字体缺中文字形，已回退系统中文' },
      data: { requested: 'DejaVu Sans', used: 'DejaVu Sans', fallbackFile: regular },
    })
  },
)
