// Films as phones, cameras and broken downloads bring them, on both of their ways: converted by an upload, and unconverted.
import { copyFileSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import type { ExportCompositionsResult } from '../../common/records/compose'
import type { MemoryDesktop } from '../../platform/memory'
import { reasonOf } from '../core/failures'
import { clip, clipFolder, freshDesktop } from '../testing/test-clips'
import { normalizeForCloudUpload } from './normalize-upload'
import { probeRich } from './probe'
import { SIZE, segment, variant, watchFilm } from './render/testing/test-film'
import { runFfmpegBuffered } from './run-ffmpeg'
import { registerTimelineRenderIpc } from './timeline-ipc'

let desktop: MemoryDesktop
beforeEach(() => {
  desktop = freshDesktop()
  registerTimelineRenderIpc()
})

async function make(name: string, picture: string, settings: string[]): Promise<string> {
  const file = path.join(clipFolder, name)
  await runFfmpegBuffered(['-y', '-v', 'error', '-f', 'lavfi', '-i', picture, ...settings, file])
  return file
}

/** As an upload stores it, and as a film shows it without one. */
async function bothWays(file: string) {
  const stored = await normalizeForCloudUpload('video', file, 'a.mp4')
  const { width, height } = await probeRich(stored.path)
  const seconds = { durationSeconds: 0.1 }
  const films = (await desktop.invoke('timeline:export-compositions', {
    ...{ tempOnly: true, encodeSpeed: 'fast', ...SIZE, variants: [variant([segment(file, seconds)])] },
  })) as ExportCompositionsResult
  if (!films.ok || !films.items[0]) throw new Error(JSON.stringify(films))
  return { stored: await watchFilm(stored.path, width, height), film: await watchFilm(films.items[0].filePath) }
}

const GREYS = [0, 64, 128, 192, 255]
/** Luma codes of these greys where white lies at 203 nits, as broadcasters and phones have it. */
const HDR_GREYS = { smpte2084: [64, 306, 429, 511, 573], 'arib-std-b67': [64, 260, 456, 620, 721] }
const TEN_BITS = ['-c:v', 'libx265', '-pix_fmt', 'yuv420p10le', '-x265-params', 'log-level=error:lossless=1']

test.each(Object.entries(HDR_GREYS))('an HDR film in %s is as bright as it was', async (transfer, codes) => {
  const fields = codes.map((code, field) => `${code}*eq(floor(X*5/W),${field})`).join('+')
  const tags = `setparams=color_primaries=bt2020:color_trc=${transfer}:colorspace=bt2020nc:range=tv`
  const greys = `format=yuv420p10le,geq=lum='${fields}':cb=512:cr=512,${tags}`
  const film = await make(`${transfer}.mp4`, 'color=s=270x480:d=0.2:r=30', ['-vf', greys, ...TEN_BITS])
  for (const seen of Object.values(await bothWays(film))) {
    const found = GREYS.map((_grey, field) => seen.color(0, 10 + 20 * field, 50)[1] as number)
    for (const [field, grey] of GREYS.slice(0, 4).entries())
      expect(Math.abs(Number(found[field]) - grey)).toBeLessThan(10)
    expect(found[4]).toBeGreaterThan(220)
  }
})

test('wide colours alone change no brightness', async () => {
  const tags = 'setparams=color_primaries=smpte432:color_trc=bt709:colorspace=bt709:range=tv'
  const halves = `drawbox=w=iw/2:color=0xb4b4b4:t=fill,scale=out_color_matrix=bt709,format=yuv420p,${tags}`
  const settings = ['-vf', halves, '-c:v', 'libx264', '-qp', '0']
  const film = await make('p3.mp4', 'color=0xc87850:s=270x480:d=0.2:r=30,format=gbrp', settings)
  for (const seen of Object.values(await bothWays(film))) {
    expect(seen.color(0, 25, 50).every((value) => Math.abs(value - 180) < 5)).toBe(true)
    const [red = 0, green = 0] = seen.color(0, 75, 50)
    expect([red > 203, green < 120]).toEqual([true, true])
  }
})

test('pixels that are not square', async () => {
  // A white square, stored at half its width.
  const picture = 'color=black:s=240x480:d=0.2:r=30,drawbox=x=60:y=120:w=120:h=240:color=white:t=fill,setsar=2'
  const { stored, film } = await bothWays(
    await make('anamorphic.mp4', picture, ['-c:v', 'libx264', '-pix_fmt', 'yuv420p']),
  )
  const isWhite = (seen: typeof film, x: number, y: number) => (seen.color(0, x, y)[1] ?? 0) > 128
  expect([30, 70, 20, 80].map((x) => isWhite(stored, x, 50))).toEqual([true, true, false, false])
  // As wide as the frame, and so 270 pixels high.
  expect([30, 70, 20, 80].map((x) => isWhite(film, x, 50))).toEqual([true, true, false, false])
  expect([38, 62, 34, 66].map((y) => isWhite(film, 50, y))).toEqual([true, true, false, false])
})

test.each([
  ['3840x2160', [1920, 1080]],
  ['2160x3840', [1080, 1920]],
  ['2880x2160', [1440, 1080]],
] as const)('a film of %s is stored within the bounds', async (size, bounds) => {
  const large = await make(`${size}.mp4`, `color=s=${size}:d=0.1:r=30`, ['-c:v', 'libx264', '-preset', 'ultrafast'])
  const { width, height } = await probeRich((await normalizeForCloudUpload('video', large, 'a.mp4')).path)
  expect([width, height]).toEqual(bounds)
})

test('half downloads, pictures and songs are no films', async () => {
  const source = 'testsrc2=s=180x320:d=6:r=30'
  const halved = async (name: string, settings: string[]) => {
    const whole = await make(name, source, [
      '-c:v',
      'libx264',
      '-preset',
      'ultrafast',
      '-pix_fmt',
      'yuv420p',
      ...settings,
    ])
    const bytes = readFileSync(whole)
    writeFileSync(whole, bytes.subarray(0, bytes.length / 2))
    return whole
  }
  const picture = path.join(clipFolder, 'picture.mp4')
  copyFileSync(await clip('sale%20days.png'), picture)
  const refused = [
    [await halved('half, head first.mp4', ['-movflags', '+faststart']), '文件不完整，可能没有下载完'],
    [await halved('half, head last.mp4', []), '文件不完整，可能没有下载完'],
    [await halved('half.mkv', []), '文件不完整，可能没有下载完'],
    [picture, '文件是图片，不是视频'],
    [await clip('sound.wav'), '文件里没有视频画面'],
  ] as const
  for (const [file, reason] of refused)
    expect(await normalizeForCloudUpload('video', file, 'a.mp4').catch((failure) => reasonOf(failure))).toBe(reason)
})
