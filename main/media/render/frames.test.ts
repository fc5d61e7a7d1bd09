// Every frame of a film is the one that belongs there, told by clips that show their frames' numbers.
import { truncateSync } from 'node:fs'
import path from 'node:path'
import { afterEach, beforeAll, expect, test } from 'vitest'
import type { ExportCompositionsResult } from '../../../common/records/compose'
import type { ExportVariant, VariantSegment } from '../../../common/records/variant'
import type { MemoryDesktop } from '../../../platform/memory'
import { freshDesktop } from '../../testing/test-clips'
import { probeMedia } from '../probe'
import { registerTimelineRenderIpc } from '../timeline-ipc'
import { assertComplete } from './make-film'
import { partLength } from './parts'
import {
  colorClip,
  NUMBERED,
  numberedClip,
  numbersIn,
  segment,
  toneFile,
  variant,
  watchFilm,
} from './testing/test-film'

let desktop: MemoryDesktop
beforeAll(() => {
  desktop = freshDesktop()
  registerTimelineRenderIpc()
})
const { seconds: usual } = partLength
afterEach(() => {
  partLength.seconds = usual
})

async function render(film: ExportVariant, fps = 30) {
  const request = { variants: [film], tempOnly: true, encodeSpeed: 'fast', fps, ...NUMBERED }
  const result = (await desktop.invoke('timeline:export-compositions', request)) as ExportCompositionsResult
  if (!result.ok || !result.items[0]) throw new Error(JSON.stringify(result))
  return result.items[0]
}
const count = (from: number, length: number) => Array.from({ length }, (_, frame) => from + frame)
const same = (number: number, length: number) => Array.from({ length }, () => number)

const WIPE: Partial<VariantSegment> = {
  ...{ transitionSeconds: 0.4, transition: { type: 'wipeleft', durationSeconds: 0.4 } },
}

test.each([30, 50])('a film in parts has the frames of one in a piece, at %i a second', async (fps) => {
  const clips = await Promise.all(
    [30, 25, 24, 60].map((rate) => numberedClip(`${rate} fps.${rate === 24 ? 'mkv' : 'mp4'}`, rate, 6)),
  )
  const [own = '', pal = '', cinema = '', fast = ''] = clips
  const film = variant(
    [
      segment(own, { durationSeconds: 2.5, sourceStart: 0.51 }),
      segment(pal, { ...WIPE, timelineStart: 2.5, durationSeconds: 3, speed: 1.5, sourceDuration: 4.5 }),
      segment(cinema, { timelineStart: 5.5, durationSeconds: 1.5, speed: 0.7, sourceDuration: 0.8 }),
      segment(fast, { ...WIPE, timelineStart: 7, durationSeconds: 2, sourceStart: 1.234 }),
      // Ends while it is shown.
      segment(own, { timelineStart: 9, durationSeconds: 2.5, sourceStart: 5.41 }),
    ],
    {
      compositeVideoClips: [
        {
          ...{ id: 'p', url: fast, timelineStart: 1.3, timelineDuration: 5.2, sourceStart: 0.4, sourceDuration: 5.2 },
          ...{ speed: 0.9, muted: false, volume: 100 },
          videoTransform: { scale: 89, x: 0, y: 35, opacity: 100, rotation: 0 },
        },
      ],
    },
  )
  const [whole, cut] = [100, 1]
  const seen: number[][][] = []
  for (const seconds of [whole, cut]) {
    partLength.seconds = seconds
    const { filePath } = await render(film, fps)
    seen.push([await numbersIn(filePath), await numbersIn(filePath, 85, 80)])
  }
  expect(seen[0]?.[0]).toHaveLength(11.5 * fps)
  expect(seen[1]).toEqual(seen[0])
})

test('pictures keep their time beside the sound of their clip, and the last one is held', async () => {
  const [plain, short, hushed, late, paused] = await Promise.all([
    numberedClip('plain 30.mp4', 30, 2),
    numberedClip('sound goes on.mp4', 30, 2, ['-vf', 'trim=end_frame=30']),
    numberedClip('sound ends.mp4', 30, 2, ['-af', 'atrim=end=0.5']),
    numberedClip('late picture.mp4', 30, 2, ['-vf', 'setpts=PTS+0.5/TB']),
    numberedClip('paused.mp4', 30, 2, ['-vf', "select='lt(n,10)+gte(n,25)'", '-fps_mode', 'vfr']),
  ])
  const cases: [VariantSegment, number[]][] = [
    [segment(plain, { durationSeconds: 0.5, sourceStart: 1 }), count(30, 15)],
    [segment(short, { durationSeconds: 0.5, sourceStart: 0.8 }), [...count(24, 6), ...same(29, 9)]],
    [segment(short, { durationSeconds: 0.5, sourceStart: 1.6 }), same(29, 15)],
    [segment(hushed, { durationSeconds: 0.2, sourceStart: 1 }), count(30, 6)],
    [segment(late), [...same(0, 15), ...count(0, 15)]],
    [segment(paused, { sourceStart: 0.2 }), [...count(6, 3), ...same(9, 16), ...count(25, 11)]],
    [segment(paused, { durationSeconds: 0.2, sourceStart: 0.5 }), same(9, 6)],
  ]
  const { filePath } = await render(variant(cases.map(([clip]) => clip)))
  expect(await numbersIn(filePath)).toEqual(cases.flatMap(([, numbers]) => numbers))
  // Silence where a clip has no sound left, and then the next ones are heard.
  const { tone } = await watchFilm(filePath, NUMBERED.outputWidth, NUMBERED.outputHeight)
  const [before, none, after] = [0.2, 1.55, 2].map((from) => tone(440, from, from + 0.1))
  expect(none).toBeLessThan(0.001)
  expect(before).toBeGreaterThan(0.1)
  expect(after).toBeGreaterThan(0.1)
})

test('a transition leaves out no frame, however short its segment or its clip', async () => {
  const [plain, short] = await Promise.all([
    numberedClip('whole.mp4', 30, 2),
    numberedClip('short.mp4', 30, 2, ['-vf', 'trim=end_frame=30']),
  ])
  const { filePath } = await render(
    variant([
      segment(plain),
      segment(plain, { ...WIPE, timelineStart: 1, durationSeconds: 0.4 }),
      segment(short, { ...WIPE, timelineStart: 1.4, sourceStart: 1.5 }),
    ]),
  )
  const numbers = await numbersIn(filePath)
  expect([numbers.slice(0, 31), numbers[41]]).toEqual([[...count(0, 30), 29], 11])
  expect([numbers[42], ...numbers.slice(53)]).toEqual([11, ...same(29, 19)])

  // The 44 frames of a shot, told in whole milliseconds: what it leaves from is no picture of the next one.
  const told = await render(
    variant([segment(plain, { durationSeconds: 1.467 }), segment(plain, { ...WIPE, timelineStart: 1.467 })]),
  )
  expect((await numbersIn(told.filePath)).slice(42, 45)).toEqual([42, 43, 43])
})

test('a film ends with its last segment', async () => {
  const [clip, music] = await Promise.all([numberedClip('segment.mp4', 30, 1), toneFile(440, 3)])
  const above = { id: 'p', url: clip, timelineStart: 0.5, timelineDuration: 2, sourceStart: 0, sourceDuration: 2 }
  const song = { file: music, materialId: '', timelineStart: 0, timelineDuration: 3, sourceStart: 0, sourceDuration: 3 }
  const item = await render(
    variant([segment(clip)], {
      durationSeconds: 2.5,
      compositeVideoClips: [{ ...above, muted: false, volume: 100 }],
      bgmClips: [{ ...song, muted: false, volume: 50, speed: 1 }],
    }),
  )
  expect(item.durationSeconds).toBe(1)
  expect(await probeMedia(item.filePath)).toMatchObject({ duration: 1, hasAudio: true })
})

test('a film that lacks frames, sound or its end does not count as made', async () => {
  const { filePath } = await render(variant([segment(await colorClip('red', 1, { tone: 300 }))]))
  await assertComplete(filePath, 30, true)
  await expect(assertComplete(filePath, 31, true)).rejects.toThrow('成片不完整（应有 31 帧，实际 30 帧）')
  await expect(assertComplete(await colorClip('red'), 30, true)).rejects.toThrow('成片缺少声音')
  truncateSync(filePath, 1000)
  await expect(assertComplete(filePath, 30, true)).rejects.toThrow()
})

test('a silent file among the sounds is named', async () => {
  const silent = await colorClip('red')
  const clip = {
    materialId: '',
    url: silent,
    startSeconds: 0,
    durationSeconds: 1,
    sourceStart: 0,
    speed: 1,
    volume: 100,
  }
  const film = variant([segment(silent)], { audioClips: [clip] })
  await expect(render(film)).rejects.toThrow(`音频文件「${path.basename(silent)}」里没有声音，请更换后重试`)
})
