import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { beforeAll, expect, test } from 'vitest'
import { clip, clipFolder, freshDesktop, phoneClip } from '../testing/test-clips'
import { extractAudioToMp3, prepareAudioAssets } from './audio-assets'
import { extractVideoCoverWebp, prepareImageAssets } from './covers'
import { encodeVideoOnce } from './fit/fit-video'
import { lastPictureAt, parseProbeFps, probeMedia, probeMediaCodecs, probeRich } from './probe'
import { runFfmpegBuffered } from './run-ffmpeg'
import { buildSpriteIndex, chooseSpriteInterval, prepareVideoAssets } from './video-assets'
import { isWebpFile } from './webp'
import { cleanupWorkDir } from './work-folders'

beforeAll(() => void freshDesktop())
const inFolder = (name: string) => path.join(clipFolder, name)
/** Width and height from the header of a WebP picture. */
const sizeOf = (file: string) => [26, 28].map((place) => readFileSync(file).readUInt16LE(place) & 0x3fff)

test('probes tell size as shown, streams, codecs and colours', async () => {
  expect(await probeMedia(await phoneClip())).toMatchObject({
    width: 180,
    height: 320,
    hasVideo: true,
    hasAudio: true,
    fps: 30,
  })
  expect(await probeMedia(await clip('silent.mov'))).toMatchObject({
    width: 320,
    height: 180,
    hasAudio: false,
    duration: 1,
  })
  expect(await probeMedia(await clip('sound.wav'))).toMatchObject({
    width: 0,
    hasVideo: false,
    hasAudio: true,
    duration: 3,
    fps: 0,
  })
  expect(await probeRich(await clip('hdr.mp4'))).toMatchObject({
    ...{ pixFmt: 'yuv420p10le', videoCodec: 'hevc', audioCodec: '', dolbyVision: false },
    ...{ colorTransfer: '', colorPrimaries: 'bt2020', colorSpace: 'bt2020nc' },
  })
  expect(await probeMediaCodecs(await clip('plain.mp4'))).toMatchObject({
    videoCodec: 'h264',
    audioCodec: 'aac',
    durationSec: 1,
  })
  await expect(probeMedia(inFolder('missing.mp4'))).rejects.toThrow(/^ffprobe 退出码 1：.*No such file/)
  const rates = ['30000/1001', '25/1', '24', '0/0', '30/0', '0', '-25', 'fast', undefined]
  expect(rates.map(parseProbeFps)).toEqual([30000 / 1001, 25, 24, 0, 0, 0, 0, 0, 0])
})

test('a cover is the wanted frame, else the embedded picture, else the first frame', async () => {
  const film = inFolder('film.mp4')
  const cover = inFolder('cover.webp')
  const video = await clip('wide.mp4')
  const picture = inFolder('picture.jpg')
  await runFfmpegBuffered(['-v', 'error', '-i', video, '-vf', 'scale=64:-2', '-frames:v', '1', picture])
  const embed = ['-map', '0', '-map', '1', '-c', 'copy', '-disposition:v:1', 'attached_pic']
  await runFfmpegBuffered(['-v', 'error', '-i', video, '-i', picture, ...embed, film])
  await extractVideoCoverWebp(film, cover, 0.1, { maxWidth: 640 })
  expect(sizeOf(cover)).toEqual([640, 320])
  // There is no frame at 99 s: FFmpeg ends well and leaves a few bytes.
  await extractVideoCoverWebp(film, cover, 99, { maxWidth: 640 })
  expect(sizeOf(cover)).toEqual([64, 32])
  await extractVideoCoverWebp(await phoneClip(), cover, 0, { maxWidth: 200 })
  expect(sizeOf(cover)).toEqual([180, 320])
  expect(readdirSync(clipFolder).filter((name) => name.startsWith('.'))).toEqual([])
})

test('images whose names look like a numbered series', async () => {
  const { coverPath, workDir } = await prepareImageAssets(await clip('sale%20days.png'))
  expect(sizeOf(coverPath)).toEqual([640, 400])
  await cleanupWorkDir(workDir)
})

test('thumbnail sheets and their index', async () => {
  const { coverPath, spritePaths, index, workDir } = await prepareVideoAssets(await clip('long.mp4'))
  expect(index).toMatchObject({ duration: 31, interval: 3, columns: 5, rows: 5, images: [] })
  expect(index.frames).toHaveLength(11)
  expect(spritePaths.map((sheet) => path.basename(sheet))).toEqual(['sprite_001.webp'])
  expect(sizeOf(spritePaths[0] as string)).toEqual([900, 1600])
  expect(sizeOf(coverPath)).toEqual([90, 160])
  await cleanupWorkDir(workDir)

  const lengths = [-1, 30, 30.5, 120, 600, 1800, 2999, 3001, 20000]
  expect(lengths.map(chooseSpriteInterval)).toEqual([1, 1, 3, 3, 8, 15, 15, 16, 100])
  expect(buildSpriteIndex(3600, 18).frames.at(-1)).toEqual({ index: 199, time: 3582, x: 720, y: 1280, sheet: 7 })
})

test('waveforms and MP3', async () => {
  const { wavePath, index, workDir } = await prepareAudioAssets(await clip('sound.wav'))
  expect(index).toEqual({ type: 'waveform', duration: 3, width: 2000, height: 120 })
  expect(JSON.parse(readFileSync(path.join(workDir, 'index.json'), 'utf8'))).toEqual(index)
  expect(await isWebpFile(wavePath)).toBe(true)
  await cleanupWorkDir(workDir)

  const mp3 = inFolder('out.mp3')
  await extractAudioToMp3(await clip('plain.mp4'), mp3, { stereo: true })
  expect(await probeMedia(mp3)).toMatchObject({ hasAudio: true, bitrateKbps: expect.closeTo(192, -1.5) })
})

test('a list of other files is no video, whatever its name', async () => {
  const film = inFolder('remote.media')
  const local = await clip('plain.mp4')
  const [probe, plan] = [await probeMediaCodecs(local), { videoKbps: 500, width: 90, height: 160, fps: 30 }]
  const lists = [
    `ffconcat version 1.0\nfile ${path.basename(local)}\n`,
    `#EXTM3U\n#EXTINF:1,\n${local}\n#EXT-X-ENDLIST\n`,
  ]
  for (const list of lists) {
    writeFileSync(film, list)
    const readers = [
      probeMedia(film),
      lastPictureAt(film),
      extractVideoCoverWebp(film, inFolder('drawn.webp')),
      extractAudioToMp3(film, inFolder('heard.mp3')),
      encodeVideoOnce(film, inFolder('fit.mp4'), probe, plan, ['libx264']),
    ]
    const outcomes = await Promise.allSettled(readers)
    expect(outcomes.map(({ status }) => status)).toEqual(readers.map(() => 'rejected'))
  }
})

test('a failed preparation leaves no folder behind', async () => {
  const { folders } = freshDesktop()
  await expect(prepareVideoAssets(await clip('sound.wav'), 3)).rejects.toThrow()
  expect(readdirSync(path.join(folders.userData, 'cloud-media'))).toEqual([])
})
