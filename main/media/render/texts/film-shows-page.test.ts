/*
 * Draws the same texts twice, once by the page component in a headless browser and once through
 * the film's FFmpeg filters, and compares where their ink lies. Each case becomes a clip in a
 * horizontal strip of its own, so one picture tests up to ten cases. The page runs first, because
 * the clips it hands back, with their emoji pictures, are what the film side renders. Both
 * pictures are then reduced to raw RGB bytes and measured strip by strip in each colour channel.
 */
import { mkdtemp, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { type Browser, chromium } from 'playwright-core'
import { build, type Rollup } from 'vite'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { TextStyle } from '../../../../common/records/mix-project'
import type { KeywordPaint, VariantTextClip } from '../../../../common/records/variant'
import { findBrowser } from '../../../../platform/browsers.mjs'
import { freshDesktop } from '../../../testing/test-clips'
import { runFfmpegBuffered } from '../../run-ffmpeg'
import { FilterGraph } from '../filter-graph'
import { addEmoji } from '../overlays'
import { RENDER_PROFILES } from '../profiles'
import { stageOf } from '../stage'
import { prepareTexts } from './add-texts'
import { FilmFonts } from './film-fonts'

const { width: WIDTH, height: HEIGHT } = RENDER_PROFILES.export
/**
 * Height of a case's strip in percent of the frame. Ten strips fill the frame, so a longer list of
 * cases has to be split over several pictures.
 */
const ROW = 10

let browser: Browser
beforeAll(async () => {
  browser = await chromium.launch({ executablePath: findBrowser(), args: ['--disable-background-networking'] })
})
// The browser is still undefined if its launch failed, and the optional call keeps a second error
// from covering the first.
afterAll(() => browser?.close())

interface Case extends Partial<Omit<VariantTextClip, 'style'>> {
  name: string
  text: string
  style?: Partial<TextStyle>
}

/**
 * Differs from the default text in font, colour and size at once, so a highlighted run laid out
 * with the wrong paint moves the edges of the green or the red channel.
 */
const LARGE_GREEN: KeywordPaint = {
  color: '#00ff00',
  bold: false,
  italic: false,
  underline: false,
  fontFamily: 'WenYue XinQingNianTi',
  strokeWidthPx: 0,
  strokeColor: '#000000',
  fontSize: 48,
}

/** Red letters, green strokes and blue plates or shadows, so that each has a colour channel of its own. */
const CASES: Case[] = [
  { name: 'spacing', text: '今天天气很好', style: { letterSpacing: 9 } },
  { name: 'tight letters', text: '今天天气很好', style: { letterSpacing: -3, fontSize: 27 } },
  { name: 'stroke', text: '描边 Stroke gjp', style: { stroke: true, strokeWidth: 3 } },
  {
    name: 'background',
    text: '一二三',
    style: { background: true, backgroundMode: 'contain', backgroundColor: '#0000ff', backgroundRadius: 12 },
  },
  {
    name: 'bands',
    text: '上行更长\n下行',
    lineWidths: [137, 67],
    style: { background: true, backgroundMode: 'tight', backgroundColor: '#0000ff', backgroundRadius: 8 },
  },
  {
    name: 'shadow',
    text: '影子字',
    style: { shadowOpacity: 1, shadowColor: '#0000ff', shadowBlur: 20, shadowDistance: 12 },
  },
  {
    name: 'keywords',
    text: '看大字吧',
    lines: ['看大字吧'],
    keywords: [1, 2],
    keywordPaint: LARGE_GREEN,
  },
  {
    name: 'small keywords',
    text: '看小字吧',
    lines: ['看小字吧'],
    style: { scale: 150 },
    keywords: [1, 2],
    keywordPaint: { ...LARGE_GREEN, fontSize: 7 },
  },
  {
    name: 'a line under a text and another one under its keywords',
    text: '下划线字',
    lines: ['下划线字'],
    style: { textDecoration: 'underline' },
    keywords: [1, 2],
    keywordPaint: { ...LARGE_GREEN, fontSize: 0, underline: true },
  },
  { name: 'underline', text: '下划线字', style: { textDecoration: 'underline' } },
  {
    name: 'rotation',
    text: '转动的字',
    style: { rotation: 12, background: true, backgroundColor: '#0000ff' },
    box: { widthPercent: 34, heightPercent: 4 },
  },
  { name: 'left and top', text: '靠左上\n第二行', style: { textAlign: 'left', verticalAlign: 'top' } },
  {
    name: 'right and bottom',
    text: '靠右下 Word',
    style: { textAlign: 'right', verticalAlign: 'bottom', positionX: 40 },
  },
  { name: 'bold', text: '粗体字', style: { fontWeight: 700, stroke: true, strokeWidth: 2 } },
  { name: 'italic', text: '斜体 Slant', style: { fontStyle: 'italic' } },
  { name: 'small', text: '很小的字 small', style: { fontSize: 13, letterSpacing: 0 } },
  { name: 'scaled', text: '放大', style: { scale: 180 } },
  {
    name: 'thick keywords in a text with strokes',
    text: '粗大字吧',
    lines: ['粗大字吧'],
    style: { stroke: true, strokeWidth: 3, strokeColor: '#0000ff' },
    keywords: [1, 2],
    keywordPaint: { ...LARGE_GREEN, bold: true },
  },
  { name: 'easy mix', text: '简单混剪的字幕自己换行', style: { easyMixSubtitle: true, fontSize: 30 }, box: undefined },
]

/**
 * Several of these emoji consist of more than one code point, such as the joined family and the
 * thumb with a skin tone, and have to be handled as one picture each.
 */
const EMOJI: Case[] = [
  { name: 'among letters', text: '好😀的👨‍👩‍👧 ok', lines: ['好😀的👨‍👩‍👧 ok'] },
  {
    name: 'with all paint',
    text: '👍🏽加粗',
    lines: ['👍🏽加粗'],
    style: {
      ...{ fontWeight: 700, textAlign: 'left', rotation: -8, letterSpacing: 6, fontSize: 26 },
      ...{ shadowOpacity: 1, shadowColor: '#0000ff', shadowBlur: 10, shadowDistance: 10 },
    },
    box: { widthPercent: 30, heightPercent: 5 },
  },
  { name: 'highlighted', text: '看💡字吧', lines: ['看💡字吧'], keywords: [1, 2], keywordPaint: LARGE_GREEN },
  {
    name: 'underlined and slanted, at the right',
    text: '右边🎉\n线',
    lines: ['右边🎉', '线'],
    style: { fontStyle: 'italic', textAlign: 'right', textDecoration: 'underline' },
  },
]

/**
 * Centres a clip in its strip: row 3 gets a positionY of 35, the middle of 30 to 40 percent. The
 * case's fields are spread after the defaults, so an explicit `box: undefined` removes the default
 * box and leaves the layout to find one. Style fields are merged one by one instead.
 */
const clipOf = ({ name, style, ...fields }: Case, row: number): VariantTextClip => ({
  id: name,
  timelineStart: 0,
  timelineDuration: 1,
  box: { widthPercent: 60, heightPercent: 8 },
  ...fields,
  style: {
    fontFamily: 'HYYouRanTiJ',
    color: '#ff0000',
    stroke: false,
    strokeColor: '#00ff00',
    shadow: true,
    shadowOpacity: 0,
    positionY: row * ROW + ROW / 2,
    ...style,
  } as TextStyle,
})

/** The component that draws texts in the players, by itself. */
async function bundlePageTexts(): Promise<{ script: string; style: string }> {
  // Nothing is written to disk; the bundle stays in memory as one script that sets the global
  // `pageTexts`. The entry is a relative path, so the test has to run from the project's root.
  const [bundle] = (await build({
    configFile: false,
    logLevel: 'error',
    publicDir: false,
    define: { 'process.env.NODE_ENV': '"production"' },
    oxc: { jsx: { runtime: 'automatic', development: false } },
    build: {
      write: false,
      lib: { entry: 'renderer/playback/testing/drawn-texts.tsx', formats: ['iife'], name: 'pageTexts' },
    },
  })) as Rollup.RollupOutput[]
  const files = bundle?.output ?? []
  return {
    script: files.flatMap((file) => (file.type === 'chunk' ? file.code : [])).join('\n'),
    style: files.flatMap((file) => (file.type === 'asset' ? String(file.source) : [])).join('\n'),
  }
}

/** Answers the texts as the page hands them over to be rendered. */
async function pagePicture(clips: VariantTextClip[], file: string): Promise<VariantTextClip[]> {
  const { script, style } = await bundlePageTexts()
  const page = await browser.newPage({ viewport: { width: WIDTH, height: HEIGHT } })
  // The test's own limit ends what hangs.
  page.setDefaultTimeout(0)
  // Must be set up before the first navigation, since the address has no server behind it. The
  // bare address has an empty base name and gets a small HTML page; any other path is answered
  // with the font file of that name.
  await page.route('http://film.test/**', async (route) => {
    const name = path.basename(new URL(route.request().url()).pathname)
    await route.fulfill({
      body: name ? await readFile(path.resolve('resources/fonts', name)) : '<p></p>',
      contentType: name ? 'font/ttf' : 'text/html',
    })
  })
  await page.goto('http://film.test/')
  // The stage is laid out at 540 by 960 and doubled to 1080 by 1920, so the screenshot has film
  // pixels while the component works in design pixels.
  await page.setContent(
    `<style>${style} body{margin:0;background:#000}</style>
     <div id="stage" style="position:relative;width:540px;height:960px;transform:scale(2);transform-origin:0 0"></div>`,
  )
  await page.addScriptTag({ content: script })
  // Should the expression give a promise, `evaluate` waits for it, so the screenshot comes after
  // the drawing has settled.
  await page.evaluate(`pageTexts.drawTexts(${JSON.stringify(clips)}, document.getElementById('stage'))`)
  await writeFile(file, await page.screenshot())
  // Runs inside the page and returns serialised copies, so it has to happen before the page
  // closes.
  const drawn = await page.evaluate(`${JSON.stringify(clips)}.map(pageTexts.withEmojiPictures)`)
  await page.close()
  return drawn as VariantTextClip[]
}

/**
 * Renders one frame on black with the same preparation as a film: the text filter first, then each
 * emoji layer over the result of the one before.
 */
async function filmPicture(clips: VariantTextClip[], folder: string, file: string): Promise<void> {
  const fonts = new FilmFonts(await mkdtemp(path.join(folder, 'fonts-')))
  const { filter, emoji } = await prepareTexts(clips, stageOf(RENDER_PROFILES.export, 1), folder, fonts)
  const graph = new FilterGraph()
  const letters = graph.filter([], [`color=c=black:s=${WIDTH}x${HEIGHT}:d=0.03`, 'format=gbrp', filter])
  const picture = emoji.reduce((below, layer) => addEmoji(graph, below, layer), letters)
  // Films blur colours a little, which would blur the edges looked for.
  const filters = graph.text.replaceAll('overlay=', 'overlay=format=gbrp:')
  const output = ['-filter_complex', filters, '-map', `[${picture}]`, '-frames:v', '1', file]
  await runFfmpegBuffered(['-y', '-v', 'error', ...graph.inputArgs, ...output])
}

async function pixels(file: string): Promise<Buffer> {
  // Raw rgb24 has no header and three bytes for each pixel, which lets `inkBoxes` compute a byte's
  // place from x, y and channel.
  await runFfmpegBuffered(['-y', '-v', 'error', '-i', file, '-f', 'rawvideo', '-pix_fmt', 'rgb24', `${file}.raw`])
  return readFile(`${file}.raw`)
}

/** Edges of what is drawn in a row, by colour channel. */
function inkBoxes(picture: Buffer, row: number): number[][] {
  // In a picture 1920 high, row 3 spans the lines from 576 up to, but not including, 768. Ink that
  // leaves its strip counts for the neighbouring case.
  const [top, bottom] = [row, row + 1].map((edge) => Math.round((HEIGHT * edge * ROW) / 100)) as [number, number]
  return [0, 1, 2].map((channel) => {
    // Left, top, right and bottom, started inside out so that the first inked pixel sets all four.
    // A channel without ink keeps these values: it matches another empty one, but lies far from
    // one that has ink.
    const box = [WIDTH, HEIGHT, 0, 0]
    for (let y = top; y < bottom; y++)
      for (let x = 0; x < WIDTH; x++)
        if ((picture[(y * WIDTH + x) * 3 + channel] ?? 0) > 100) {
          box[0] = Math.min(box[0] as number, x)
          box[1] = Math.min(box[1] as number, y)
          box[2] = Math.max(box[2] as number, x)
          box[3] = Math.max(box[3] as number, y)
        }
    return box
  })
}

// Vitest spreads each inner array into arguments, which the rest parameter gathers again into one
// frame of cases.
test.each([CASES.slice(0, 10), CASES.slice(10), EMOJI])(
  'texts lie in the film where the page shows them',
  async (...frame) => {
    const desktop = freshDesktop()
    const folder = desktop.folders.userData
    const clips = frame.map(clipOf)
    const [page, film] = ['page.png', 'film.png'].map((name) => path.join(folder, name)) as [string, string]
    await filmPicture(await pagePicture(clips, page), folder, film)
    const [shown, drawn] = [await pixels(page), await pixels(film)]
    const apart = frame.flatMap(({ name }, row) => {
      const [wanted, got] = [inkBoxes(shown, row), inkBoxes(drawn, row)]
      // The largest distance among twelve edges, four for each of three channels. A left edge at
      // 300 on the page and 303 in the film gives 3, which is over the tolerance of 2 and is
      // reported as "stroke: 3 px".
      const worst = Math.max(
        ...wanted.flatMap((box, channel) => box.map((edge, side) => Math.abs(edge - (got[channel]?.[side] ?? 0)))),
      )
      return worst > 2 ? [`${name}: ${worst} px`] : []
    })
    // Comparing a list instead of failing at the first case makes the message name every case of
    // the frame that is off.
    expect(apart).toEqual([])
  },
)
