import { appendFileSync, copyFileSync, readdirSync, statSync } from 'node:fs'
import path from 'node:path'
import { beforeAll, beforeEach, expect, test } from 'vitest'
import type { MemoryDesktop } from '../../../platform/memory'
import { clip, clipFolder, freshDesktop, phoneClip } from '../../testing/test-clips'
import { formatMediaBytes } from '../file-bytes'
import { h264EncoderArgs, resolveVideoEncoders } from '../h264-encoders'
import { probeMediaCodecs } from '../probe'
import { planAudioKbps } from './fit-audio'
import { fitMediaToLimit } from './fit-media'
import { encodeVideoOnce } from './fit-video'
import { overLimitError } from './ladder'
import { computeVideoPlan, shrinkVideoPlan, videoFilters, videoPlanLabel } from './video-plan'

let desktop: MemoryDesktop
let phases: string[]
const onPhase = (label: string) => void phases.push(label)
beforeAll(() => void freshDesktop())
beforeEach(() => {
  desktop = freshDesktop()
  phases = []
})

const probe = (width: number, height: number, fps: number, durationSec: number, hasAudio = true) => ({
  ...{ width, height, fps, durationSec, hasAudio },
  ...{ hasVideo: true, hasSquarePixels: true, videoCodec: 'h264', audioCodec: 'aac' },
})

test.each([
  [probe(1080, 1920, 30, 60), 104857600, 'balanced', [12766, 1080, 1920], [9575, 918, 1632]],
  [probe(1080, 1920, 30, 300), 20971520, 'balanced', [418, 396, 704], [314, 336, 598]],
  [probe(1080, 1920, 30, 300), 20971520, 'high', [418, 472, 840], [314, 400, 714]],
  [probe(3840, 2160, 60, 600), 10485760, 'balanced', [350, 644, 362], [263, 546, 308]],
  [probe(2160, 3840, 60, 60), 10000000, 'balanced', [1130, 650, 1156], [848, 552, 982]],
  [probe(360, 640, 30, 600), 5000000, 'balanced', [350, 360, 640], [263, 306, 544]],
  [probe(0, 0, 0, 60), 50000000, 'balanced', [6037, 0, 0], [4528, 0, 0]],
] as const)('plans %#', (source, limit, quality, first, second) => {
  const plan = computeVideoPlan(source, limit, quality)
  const numbers = ({ videoKbps, width, height }: typeof plan) => [videoKbps, width, height]
  expect([numbers(plan), numbers(shrinkVideoPlan(plan)), plan.fps]).toEqual([first, second, 30])
})

test('texts, filters and encoder settings', async () => {
  const source = probe(3840, 2160, 60, 600)
  const plan = computeVideoPlan(source, 10485760)
  expect(videoFilters(plan, source)).toBe('scale=644:362:flags=bicubic,fps=30')
  expect(videoFilters({ ...plan, width: 0, height: 0 }, { ...source, fps: 29.97 })).toBe('')
  expect(videoPlanLabel({ ...plan, videoKbps: 418 })).toBe('压缩视频（362P / 0.4Mbps）…')
  expect(videoPlanLabel({ ...plan, width: 0, height: 0, videoKbps: 1234 })).toBe('压缩视频（原分辨率 / 1.2Mbps）…')
  expect([0, 512, 1536, 10485760, 1342177280].map(formatMediaBytes)).toEqual(['0B', '512B', '1.5KB', '10MB', '1.25GB'])
  expect(overLimitError(104857600, 110100480).message).toBe('压缩后仍超过 100MB（实际 105MB）')
  expect([planAudioKbps(10485760, 600), planAudioKbps(5242880, 1800)]).toEqual([
    [125, 94],
    [48, 36],
  ])
  expect(h264EncoderArgs('h264_qsv', 1000).join(' ')).toBe(
    '-c:v h264_qsv -preset veryfast -b:v 1000k -maxrate 1100k -bufsize 2000k -pix_fmt yuv420p',
  )
  expect(h264EncoderArgs('other', 0)).toEqual(expect.arrayContaining(['libx264', '350k']))
  expect(await resolveVideoEncoders('linux')).toEqual(['libx264'])
  expect((await resolveVideoEncoders('win32')).at(-1)).toBe('libx264')
})

test('files within the limit stay untouched; bad requests are refused', async () => {
  const file = await clip('plain.mp4')
  const bytes = statSync(file).size
  const request = { kind: 'video', path: file, fileName: 'a.mp4', maxBytes: bytes }
  expect(await fitMediaToLimit(request)).toEqual({
    ...{ path: file, fileName: 'a.mp4', bytes, sourceBytes: bytes, compressed: false, method: 'none' },
  })
  await expect(fitMediaToLimit({ ...request, maxBytes: 0 })).rejects.toThrow('文件大小上限无效')
  const missing = path.join(clipFolder, 'missing')
  await expect(fitMediaToLimit({ ...request, path: missing })).rejects.toThrow('源文件不存在或无法读取')
})

test('a phone clip stays upright when it is re-encoded and when it is only rewrapped', async () => {
  const file = await phoneClip()
  const sourceBytes = statSync(file).size
  const encoded = await fitMediaToLimit({ kind: 'video', path: file, fileName: '王明.mov', maxBytes: 150_000, onPhase })
  expect(encoded).toMatchObject({
    fileName: '王明.mp4',
    method: 'transcode',
    encoder: 'libx264',
    compressed: true,
    sourceBytes,
  })
  expect([encoded.width, encoded.height, encoded.durationSec]).toEqual([180, 320, 2])
  expect(encoded.bytes).toBeLessThanOrEqual(150_000)
  expect(phases).toEqual([
    '尝试无损重封装…',
    '压缩视频（180P / 0.5Mbps）…',
    expect.stringMatching(/^压缩完成 [\d.]+KB$/),
  ])

  const padded = path.join(clipFolder, 'padded.mp4')
  copyFileSync(file, padded)
  appendFileSync(padded, Buffer.concat([Buffer.from([0, 1, 0, 0]), Buffer.from('free')], 65536))
  const rewrapped = await fitMediaToLimit({
    kind: 'video',
    path: padded,
    fileName: 'a.mp4',
    maxBytes: sourceBytes + 1000,
  })
  expect(rewrapped).toMatchObject({ method: 'remux', width: 180, height: 320 })
  expect(rewrapped.encoder).toBeUndefined()
})

test('an encoder that does not work gives way to the next', async () => {
  const file = await clip('plain.mp4')
  const source = await probeMediaCodecs(file)
  const plan = computeVideoPlan(source, 100_000)
  const output = path.join(clipFolder, 'encoded.mp4')
  const foreign = process.platform === 'darwin' ? 'h264_amf' : 'h264_videotoolbox'
  expect(await encodeVideoOnce(file, output, source, plan, [foreign, 'libx264'])).toBe('libx264')
  await expect(encodeVideoOnce(file, output, source, plan, [])).rejects.toThrow('视频压缩失败：没有可用的 H.264 编码器')
})

test('sound and images', async () => {
  const sound = await fitMediaToLimit({
    kind: 'audio',
    path: await clip('sound.wav'),
    fileName: 'a.wav',
    maxBytes: 40_000,
    onPhase,
  })
  expect(sound).toMatchObject({ fileName: 'a.mp3', method: 'transcode', durationSec: 3 })
  const photo = await clip('sale%20days.png')
  const image = await fitMediaToLimit({
    kind: 'image',
    path: photo,
    fileName: 'my%20dog.png',
    maxBytes: 30_000,
    onPhase,
  })
  expect(image).toMatchObject({ fileName: 'my%20dog.webp', method: 'image', width: 960, height: 600 })
  expect(phases[0]).toBe('压缩音频（96kbps）…')
  expect(phases).toContain('压缩图片（质量 90）…')
})

test('what can not be made small enough fails and leaves nothing', async () => {
  const shrink = async (kind: string, name: Parameters<typeof clip>[0]) =>
    fitMediaToLimit({ kind, path: await clip(name), fileName: 'a.mp4', maxBytes: 5000, onPhase: pageGone })
  const pageGone = () => {
    throw new Error('page gone')
  }
  await expect(shrink('video', 'heavy.mp4')).rejects.toThrow(/^压缩后仍超过 4.9KB（实际 \d/)
  await expect(shrink('video', 'sound.wav')).rejects.toThrow('文件不包含视频流')
  expect(readdirSync(path.join(desktop.folders.userData, 'media-fit'))).toEqual([])
})
