/*
 * Stores a media file along with what is derived from it: cover, sprite sheets and index for a
 * video, a waveform picture and index for audio, nothing more for other kinds. The work has two
 * halves that meet in a folder with agreed file names: makeSet fills the folder, and keepSet finds
 * the files by name and stores each under a key of its own. `keep` runs both halves on a draft
 * folder, which it removes even after a failure.
 */
import { copyFile, mkdir, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { SpriteIndex, WaveformIndex } from '../../common/records/compose'
import { extensionOf, fileFormat, mediaKind } from '../base/media-types'
import type { Objects, Owner } from '../base/objects'
import type { StoredFile } from '../base/state'
import type { Programs } from './programs'

const THUMB = { width: 180, height: 320 }
const GRID = 5
const WAVE = { width: 2000, height: 120 }

const round = (seconds: number) => Math.round(seconds * 1000) / 1000

/**
 * Computes where each frame lies without looking at the sheets. At an interval of 3, frame 31 has
 * time 93 and cell 6, so x is 180, y is 320 and the sheet is 1. Even a duration of 0 gets one
 * frame. `images` stays empty until keepSet knows the keys.
 */
function spriteIndex(duration: number, interval: number): SpriteIndex {
  const frames = Array.from({ length: Math.max(1, Math.ceil(duration / interval)) }, (_, index) => {
    const cell = index % GRID ** 2
    return {
      index,
      time: round(index * interval),
      x: (cell % GRID) * THUMB.width,
      y: Math.floor(cell / GRID) * THUMB.height,
      sheet: Math.floor(index / GRID ** 2),
    }
  })
  const cells = { thumbWidth: THUMB.width, thumbHeight: THUMB.height, columns: GRID, rows: GRID }
  return { duration: round(duration), interval, ...cells, images: [], frames }
}

const MEDIA = 'media'
const INDEX = 'index.json'
const COVER = 'cover.webp'
const SHEET = /^sprite_\d+\.webp$/

/** Puts files made here into the storage, with the pictures and the index that the client would upload beside them. */
export class Keeper {
  readonly #programs: Programs
  readonly #objects: Objects

  constructor(programs: Programs, objects: Objects) {
    this.#programs = programs
    this.#objects = objects
  }

  /** The file alone; answers its key. */
  async put(owner: Owner, file: string): Promise<string> {
    const key = this.#objects.newKey(owner, extensionOf(file))
    await this.#objects.copyIn(file, key)
    return key
  }

  async keep(owner: Owner, source: string): Promise<StoredFile> {
    const set = await this.#objects.draft()
    try {
      await this.makeSet(source, set)
      return await this.keepSet(owner, set)
    } finally {
      await rm(set, { recursive: true, force: true })
    }
  }

  /** Brings a file and what is derived from it together in a folder. */
  async makeSet(source: string, set: string): Promise<void> {
    await mkdir(set, { recursive: true })
    await copyFile(source, path.join(set, `${MEDIA}.${extensionOf(source)}`))
    const kind = mediaKind(fileFormat(source))
    if (kind === 'video') await this.#filmStrip(source, set)
    if (kind === 'audio') await this.#waveform(source, set)
  }

  async keepSet(owner: Owner, set: string): Promise<StoredFile> {
    // The sheet numbers are padded to three digits, so sorting by name is sorting by number.
    // `images` needs that order, because `sheet` in the index points into it.
    const names = (await readdir(set)).sort()
    const put = async (name: string | undefined) => name && this.put(owner, path.join(set, name))
    const objectKey = (await put(names.find((name) => name.startsWith(`${MEDIA}.`)))) ?? ''
    const images: string[] = []
    for (const name of names.filter((name) => SHEET.test(name))) images.push((await put(name)) ?? '')
    const coverKey = await put(names.find((name) => name === COVER))
    const index = names.includes(INDEX) && JSON.parse(await readFile(path.join(set, INDEX), 'utf8'))
    // Only a video's index has `frames` and takes in the keys of its sheets. A waveform's index
    // stays as it is; its picture is found through spriteKey.
    const indexJson = index && JSON.stringify(index.frames ? { ...index, images } : index)
    const size = (await this.#objects.open(objectKey))?.size ?? 0
    return { objectKey, size, coverKey, spriteKey: images[0], indexJson: indexJson || undefined }
  }

  async #filmStrip(source: string, set: string): Promise<void> {
    const duration = await this.#programs.duration(source)
    // Up to 200 s there is a frame for each second; longer films are thinned to 200 frames at
    // most. 450 s gives an interval of 3 and 150 frames, which fill six sheets.
    const interval = Math.max(1, Math.ceil(duration / 200))
    const { width, height } = THUMB
    // Cell size and grid must agree with spriteIndex. Each frame is enlarged to cover its cell and
    // then cropped, so no cell has empty edges.
    const sheets = `fps=1/${interval}:round=up,scale=${width}:${height}:force_original_aspect_ratio=increase,crop=${width}:${height},tile=${GRID}x${GRID}`
    await this.#programs.ffmpeg([
      ...['-i', source, '-frames:v', '1', '-c:v', 'libwebp', '-quality', '80', path.join(set, COVER)],
      ...['-an', '-vf', sheets, '-c:v', 'libwebp', '-quality', '90', path.join(set, 'sprite_%03d.webp')],
    ])
    await writeFile(path.join(set, INDEX), JSON.stringify(spriteIndex(duration, interval)))
  }

  async #waveform(source: string, set: string): Promise<void> {
    const filter = `compand,showwavespic=s=${WAVE.width}x${WAVE.height}:colors=0x3370ff`
    // Bears the name of a first sheet so that SHEET matches it in keepSet.
    const picture = ['-frames:v', '1', '-c:v', 'libwebp', path.join(set, 'sprite_001.webp')]
    await this.#programs.ffmpeg(['-i', source, '-filter_complex', filter, ...picture])
    const index: WaveformIndex = { type: 'waveform', duration: round(await this.#programs.duration(source)), ...WAVE }
    await writeFile(path.join(set, INDEX), JSON.stringify(index))
  }
}
