// What the player shows and sounds like is what the film has.
import { mkdirSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { exportFrameSize } from '../../common/export-settings'
import type { ExportCompositionsResult } from '../../common/records/compose'
import type { TextStyle, VideoTransform } from '../../common/records/mix-project'
import type {
  KeywordPaint,
  PreviewVariant,
  VariantSegment,
  VariantStickerClip,
  VariantTextClip,
  VariantVideoClip,
} from '../../common/records/variant'
import { TRANSITION_PRESETS } from '../../common/transitions'
import { openServedPage, type ServedPage } from '../../e2e/testing/served-page'
import { runFfmpegBuffered } from '../../main/media/run-ffmpeg'
import { registerTimelineRenderIpc } from '../../main/media/timeline-ipc'
import { freshDesktop } from '../../main/testing/test-clips'
import type { HeardSounds } from './testing/shown-variant'

const desktop = freshDesktop()
registerTimelineRenderIpc()
const folder = path.join(desktop.folders.userData, 'player files')
const FPS = 30
const HEIGHT = 480

let served: ServedPage
beforeAll(async () => {
  mkdirSync(folder, { recursive: true })
  await makeFiles()
  served = await openServedPage('renderer/playback/testing/shown-variant.html', folder, { width: 270, height: HEIGHT })
})
afterAll(() => served?.close())

const make = (name: string, ...args: string[]) =>
  runFfmpegBuffered(['-y', '-v', 'error', ...args, path.join(folder, name)])
const H264 = ['-c:v', 'libx264', '-preset', 'ultrafast', '-qp', '4', '-pix_fmt', 'yuv420p', '-g', '30']
const AS_HD = ['-colorspace', 'bt709', '-color_primaries', 'bt709', '-color_trc', 'bt709', '-color_range', 'tv']

/** Plain colours with a box that travels, so that a wrong time shows. */
async function makeFiles() {
  const clip = (name: string, size: string, ground: string, box: string, tone: number) => {
    const picture = `color=c=${ground}:s=${size}:r=${FPS}:d=5[g];color=c=${box}:s=60x60:r=${FPS}:d=5[b];[g][b]overlay=x=20+30*t:y=40+60*t:shortest=1,scale=out_color_matrix=bt709[v]`
    const sound = `sine=f=${tone}:d=5[a]`
    return make(
      name,
      '-filter_complex',
      `${picture};${sound}`,
      '-map',
      '[v]',
      '-map',
      '[a]',
      ...H264,
      ...AS_HD,
      '-c:a',
      'aac',
    )
  }
  await Promise.all([
    clip('upright.mp4', '270x480', '0x2060a0', '0xf0d020', 300),
    clip('green.mp4', '270x480', '0x30a050', '0xe03050', 500),
    clip('lying.mp4', '480x270', '0xb05030', '0x40c0e0', 700),
    make(
      'scenes.mp4',
      ...[
        '-filter_complex',
        'color=red:s=270x480:r=30:d=2[a];color=lime:s=270x480:r=30:d=2[b];[a][b]concat,scale=out_color_matrix=bt709',
      ],
      ...[...H264, ...AS_HD],
    ),
    make('words.wav', '-f', 'lavfi', '-i', 'sine=f=1700:d=3'),
    make('song.wav', '-f', 'lavfi', '-i', 'sine=f=1100:d=8'),
    make('sticker.png', '-f', 'lavfi', '-i', 'color=c=0xffffff:s=90x60', '-frames:v', '1'),
  ])
}

const segment = (url: string, fields: Partial<VariantSegment> = {}): VariantSegment => ({
  ...{ url, materialId: '', storyboardClipId: '', durationSeconds: 1, sourceStart: 0.5, playbackSpeed: 1 },
  ...{ muted: true, volume: 100, timelineStart: 0, transitionSeconds: 0 },
  ...fields,
})

function inSequence(segments: VariantSegment[]): VariantSegment[] {
  let end = 0
  return segments.map((entry) => {
    const timelineStart = end
    end += entry.durationSeconds
    return { ...entry, timelineStart }
  })
}

const text = (words: string, style: Partial<TextStyle>, fields: Partial<VariantTextClip> = {}) =>
  ({
    ...{ id: words, text: words, timelineStart: 0, timelineDuration: 9 },
    style: { fontFamily: 'HYYouRanTiJ', ...style } as TextStyle,
    ...fields,
  }) as VariantTextClip

const YELLOW_WORDS: KeywordPaint = {
  ...{ color: '#ffd400', bold: true, italic: false, underline: false },
  ...{ strokeWidthPx: 1, strokeColor: '#000000', fontSize: 44 },
}
const LOOK = { temperature: 0, tint: 0, saturation: 0, brightness: 0, contrast: 0, highlights: 0, light: 0, sharpen: 0 }
const PLACE: VideoTransform = { scale: 100, x: 0, y: 0, opacity: 100, rotation: 0 }
const sticker = (style: VariantStickerClip['style']): VariantStickerClip => ({
  ...{ id: 's', url: 'sticker.png', timelineStart: 0.5, timelineDuration: 2 },
  style,
})
const inset = (fields: Partial<VariantVideoClip>): VariantVideoClip => ({
  ...{ id: 'p', url: 'lying.mp4', timelineStart: 0.5, timelineDuration: 2, sourceStart: 1, sourceDuration: 2 },
  ...{ speed: 1, muted: true, volume: 100, ...fields },
})

interface Case extends Partial<Omit<PreviewVariant, 'segments'>> {
  name: string
  segments: VariantSegment[]
  times: number[]
  ratio?: string
  /** Its grains lie anywhere: only their number can be compared. */
  isGrainy?: boolean
}

const CASES: Case[] = [
  {
    name: 'cuts, speeds, a held picture',
    segments: [
      segment('upright.mp4'),
      segment('green.mp4', { speed: 2, sourceDuration: 2 }),
      segment('lying.mp4', { speed: 0.5, sourceDuration: 0.5 }),
      segment('upright.mp4', { sourceStart: 4.6 }),
    ],
    times: [0, 0.5, 29 / 30, 1, 1.5, 2, 2.6, 3.2, 3.9],
  },
  {
    name: 'looks of the main picture',
    segments: [
      segment('lying.mp4', { videoTransform: { ...PLACE, scale: 180, x: 10, y: -5 } }),
      segment('upright.mp4', { videoTransform: { ...PLACE, scale: 60, rotation: 30, opacity: 70 } }),
      segment('green.mp4', { videoAdjust: { ...LOOK, brightness: 30, contrast: 20, saturation: -40 } }),
      segment('lying.mp4', { videoAdjust: { ...LOOK, temperature: 50, highlights: 30 } }),
    ],
    times: [0.5, 1.5, 2.5, 3.5],
  },
  {
    name: 'layers over the picture',
    segments: [segment('upright.mp4', { durationSeconds: 3 })],
    stickerClips: [sticker({ positionX: 70, positionY: 20, widthPercent: 40, rotation: 25, opacity: 0.8 })],
    compositeVideoClips: [inset({ videoTransform: { ...PLACE, scale: 60, x: -10, y: 20, rotation: -15 } })],
    textClips: [
      text('看大字吧', { positionY: 12, fontSize: 36 }, { keywords: [1, 2], keywordPaint: YELLOW_WORDS }),
      text('转动的字', { positionY: 88, rotation: 10, background: true, backgroundColor: '#802020' }),
      text('简单混剪的字幕会自己换行排得整整齐齐', { positionY: 45, easyMixSubtitle: true, fontSize: 34 }),
    ],
    times: [0.2, 0.5, 1.7, 2.4, 2.5],
  },
  {
    name: 'texts and stickers of a film that lies',
    ratio: '16:9',
    segments: [segment('lying.mp4', { durationSeconds: 2 })],
    stickerClips: [sticker({ positionX: 90, positionY: 30, widthPercent: 50, rotation: 0, opacity: 1 })],
    textClips: [text('横屏字幕', { positionX: 20, positionY: 80, fontSize: 40 })],
    times: [1],
  },
  {
    name: 'a transition between two scenes of one video',
    segments: [
      segment('scenes.mp4', { sourceStart: 1 }),
      segment('scenes.mp4', {
        ...{ sourceStart: 2, durationSeconds: 1.5, transitionSeconds: 1 },
        transition: { type: 'fade', durationSeconds: 1 },
      }),
    ],
    times: [29 / 30, 1, 1.3, 1.7],
  },
  ...TRANSITION_PRESETS.map(({ type }): Case => {
    const transition = { type, durationSeconds: 1 }
    const incoming = segment('lying.mp4', { durationSeconds: 1.5, transition, transitionSeconds: 1 })
    return {
      name: type,
      isGrainy: type === 'dissolve',
      segments: [segment('green.mp4'), incoming],
      times: [1, 1.1, 1.3, 1.5, 1.7, 1.9, 2.1],
    }
  }),
]

/** Files are beside the page for the player, and in their folder for the film. */
function withFiles(variant: PreviewVariant, place: string): PreviewVariant {
  const at = <Clip extends { url: string }>(clip: Clip): Clip => ({ ...clip, url: `${place}/${clip.url}` })
  return {
    ...variant,
    segments: variant.segments.map(at),
    stickerClips: variant.stickerClips?.map(at),
    compositeVideoClips: variant.compositeVideoClips?.map(at),
    audioClips: variant.audioClips?.map(at),
    bgmClips: variant.bgmClips?.map((clip) => ({ ...clip, file: `${place}/${clip.file}` })),
  }
}

async function filmOf(variant: PreviewVariant, outputWidth: number): Promise<string> {
  const request = { variants: [withFiles(variant, folder)], tempOnly: true, outputWidth, outputHeight: HEIGHT }
  const result = (await desktop.invoke('timeline:export-compositions', request)) as ExportCompositionsResult
  if (!result.ok || !result.items[0]) throw new Error(JSON.stringify(result))
  return result.items[0].filePath
}

async function pixelsOf(file: string, ...choice: string[]): Promise<Buffer> {
  await runFfmpegBuffered([
    '-y',
    '-v',
    'error',
    '-i',
    file,
    ...choice,
    '-f',
    'rawvideo',
    '-pix_fmt',
    'rgb24',
    `${file}.rgb`,
  ])
  return readFile(`${file}.rgb`)
}

const REACH = 2
const COLOR_DISTANCE = 40
const LATE_PICTURE_MS = 60_000

/** The share of pixels whose colour the other picture has nowhere near, in percent. */
function strangers(one: Buffer, other: Buffer, width: number): number {
  let count = 0
  const isLike = (a: number, b: number) =>
    [0, 1, 2].every((channel) => Math.abs((one[a + channel] ?? 0) - (other[b + channel] ?? 0)) <= COLOR_DISTANCE)
  for (let y = REACH; y < HEIGHT - REACH; y++)
    for (let x = REACH; x < width - REACH; x++) {
      const at = (y * width + x) * 3
      let isFound = isLike(at, at)
      for (let dy = -REACH; dy <= REACH && !isFound; dy++)
        for (let dx = -REACH; dx <= REACH && !isFound; dx++) isFound = isLike(at, at + (dy * width + dx) * 3)
      if (!isFound) count++
    }
  return (count / (width * HEIGHT)) * 100
}

test.each(CASES)(
  '$name: the film shows what the player shows',
  async ({ name, times, ratio = '9:16', isGrainy, ...fields }) => {
    const softened = isGrainy ? ['-vf', 'avgblur=8'] : []
    const { width: across, height: down } = exportFrameSize({ ratio, resolution: '1080p' })
    const width = 2 * Math.round((HEIGHT * across) / down / 2)
    const { page, address } = served
    const segments = inSequence(fields.segments)
    const textClips = await page.evaluate((clips) => window.playerPage.layOut(clips), fields.textClips ?? [])
    const variant: PreviewVariant = {
      ...{ id: name, index: 1, combination: { videoIndexes: [], voiceIndexes: [], bgmIndex: 0 } },
      durationSeconds: segments.reduce((sum, { durationSeconds }) => sum + durationSeconds, 0),
      ...{ ...fields, segments, textClips },
    }
    const film = await pixelsOf(await filmOf(variant, width), ...softened)
    await page.setViewportSize({ width, height: HEIGHT })
    await page.evaluate(([shown, aspect]) => window.playerPage.open(shown, aspect), [
      withFiles(variant, address),
      width / HEIGHT,
    ] as const)
    const shots = path.join(desktop.folders.userData, `${name}-%d.png`)
    const size = width * HEIGHT * 3
    /** When the two differ, and by how much. */
    const differences = async (moments: readonly number[]) => {
      for (const [place, seconds] of moments.entries()) {
        await page.evaluate(([time, aspect]) => window.playerPage.showAt(time, aspect), [
          seconds,
          width / HEIGHT,
        ] as const)
        await writeFile(shots.replace('%d', String(place)), await page.screenshot())
      }
      const shown = await pixelsOf(shots, ...softened, '-frames:v', String(moments.length))
      return moments.flatMap((seconds, place) => {
        const [one, other] = [shown.subarray(place * size), film.subarray(Math.round(seconds * FPS) * size)]
        const percent = Math.max(strangers(one, other, width), strangers(other, one, width))
        return percent > 1 ? [{ seconds, percent }] : []
      })
    }
    let apart = await differences(times)
    // Busy machines show a picture some time after the video element has it.
    for (const begun = Date.now(); apart.length && Date.now() - begun < LATE_PICTURE_MS; )
      apart = await differences(apart.map(({ seconds }) => seconds))
    expect(apart).toEqual([])
  },
)

/** A sound that the page moves by a picture or two is still in step. */
const LATEST_MS = 120

/** When a tone is in the film, in seconds. */
async function toneIn(film: string, frequency: number): Promise<[number, number]> {
  const rate = 8000
  const step = rate / 100
  const raw = `${film}.${frequency}.pcm`
  const band = `pan=mono|c0=c0,bandpass=f=${frequency}:width_type=h:w=60`
  await runFfmpegBuffered(['-y', '-v', 'error', '-i', film, '-af', band, '-ar', String(rate), '-f', 's16le', raw])
  const sound = await readFile(raw)
  const samples = new Int16Array(sound.buffer.slice(sound.byteOffset, sound.byteOffset + sound.length))
  const loudness = Array.from({ length: Math.floor(samples.length / step) }, (_, part) =>
    samples.subarray(part * step, (part + 1) * step).reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0),
  )
  const limit = Math.max(...loudness) / 3
  const isHeard = (level: number) => level > limit
  return [loudness.findIndex(isHeard) / 100, (loudness.findLastIndex(isHeard) + 1) / 100]
}

test('sounds begin and end in the player as in the film', async () => {
  const transition = { type: 'fade', durationSeconds: 0.4 } as const
  const segments = inSequence([
    segment('upright.mp4', { muted: false }),
    segment('green.mp4', { durationSeconds: 1.5, muted: false, speed: 1.5, sourceDuration: 2.25 }),
    segment('lying.mp4', { muted: false, transition, transitionSeconds: 0.4 }),
  ])
  const variant: PreviewVariant = {
    ...{ id: 'sounds', index: 1, combination: { videoIndexes: [], voiceIndexes: [], bgmIndex: 0 } },
    ...{ durationSeconds: 3.5, segments, textClips: [] },
    audioClips: [
      {
        ...{ materialId: '', url: 'words.wav', startSeconds: 0.8, durationSeconds: 1.4 },
        ...{ sourceStart: 0.5, speed: 1, volume: 100 },
      },
    ],
    bgmClips: [
      {
        ...{ materialId: '', file: 'song.wav', timelineStart: 0, timelineDuration: 2.6, sourceStart: 0 },
        ...{ sourceDuration: 2.6, muted: false, volume: 60, speed: 1 },
      },
    ],
  }
  const film = await filmOf(variant, 270)
  const { page, address } = served
  await page.evaluate((shown) => window.playerPage.open(shown, 9 / 16), withFiles(variant, address))
  await page.evaluate(() => window.playerPage.showAt(0, 9 / 16))
  const tones = { 'upright.mp4': 300, 'green.mp4': 500, 'lying.mp4': 700, 'words.wav': 1700, 'song.wav': 1100 }
  const wanted = await Promise.all(
    Object.entries(tones).map(async ([name, tone]) => [name, await toneIn(film, tone)] as const),
  )
  const listen = async () => {
    const heard: HeardSounds = await page.evaluate(() => window.playerPage.listen(9 / 16))
    return wanted
      .map(([name, ends]) => [name, ...ends.map((time, end) => Math.round((time - (heard[name]?.[end] ?? 0)) * 1000))])
      .filter(([, ...ends]) => ends.some((distance) => Math.abs(Number(distance)) > LATEST_MS))
  }
  let apart = await listen()
  // A busy machine holds up one playing or the other, a fault holds up each.
  for (let again = 0; apart.length && again < 5; again++) apart = await listen()
  expect(apart).toEqual([])
})

test('a clip that plays shows nothing of the next scene of its file', async () => {
  const shots = [segment('scenes.mp4', { sourceStart: 1.2, durationSeconds: 0.8 }), segment('upright.mp4')]
  const segments = inSequence([...shots, ...shots])
  const variant: PreviewVariant = {
    ...{ id: 'shots', index: 1, combination: { videoIndexes: [], voiceIndexes: [], bgmIndex: 0 } },
    ...{ durationSeconds: 3.6, segments, textClips: [] },
  }
  const { page, address } = served
  await page.setViewportSize({ width: 270, height: HEIGHT })
  await page.evaluate((shown) => window.playerPage.open(shown, 9 / 16), withFiles(variant, address))
  const flashes = () =>
    page.evaluate(async () => {
      await window.playerPage.showAt(0, 9 / 16)
      const brush = document.querySelector('canvas')?.getContext('2d')
      let [isOver, count] = [false, 0]
      const playing = window.playerPage.listen(9 / 16).then(() => {
        isOver = true
      })
      while (!isOver) {
        await new Promise(requestAnimationFrame)
        const [red = 0, green = 0] = brush?.getImageData(5, 240, 1, 1).data ?? []
        if (green > 200 && red < 100) count++
      }
      await playing
      return count
    })
  let seen = await flashes()
  // As above: a fault shows each time.
  for (let again = 0; seen && again < 5; again++) seen = await flashes()
  expect(seen).toBe(0)
})
