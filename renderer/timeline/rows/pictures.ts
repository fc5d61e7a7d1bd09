// Pictures for the frame strips. They load once for all clips, and a clip that is drawn before them is told when they come.
import type { MixClip } from '../../../common/records/mix-project'
import {
  parseSpriteIndex,
  type SpriteFrame,
  type StoredSpriteIndex,
  spriteFrameAt,
  spriteSheetUrls,
} from '../../model/document/sprites'
import { ticksToSeconds } from '../../model/document/time'

interface Loading {
  image: HTMLImageElement
  waiting: Set<() => void>
}

const pictures = new Map<string, Loading>()

/** The picture once it is there. One that fails to load never comes, and the clip keeps its colour. */
export function loadedPicture(url: string): HTMLImageElement | undefined {
  const { image } = load(url)
  return image.complete && image.naturalWidth > 0 ? image : undefined
}

function load(url: string): Loading {
  const known = pictures.get(url)
  if (known) return known
  const loading: Loading = { image: new Image(), waiting: new Set() }
  pictures.set(url, loading)
  const isReady = () => {
    for (const tell of loading.waiting) tell()
    loading.waiting.clear()
  }
  loading.image.src = url
  // Decoded away from the drawing, which it would hold up.
  loading.image.decode().then(isReady, isReady)
  return loading
}

/** Draws at once, and again when pictures come that the drawing says it missed. Answers what ends the waiting. */
export function drawAsLoaded(draw: () => readonly string[]): () => void {
  let frame = 0
  let missed: readonly string[] = []
  const again = () => {
    frame ||= requestAnimationFrame(run)
  }
  const stop = () => {
    for (const url of missed) load(url).waiting.delete(again)
    cancelAnimationFrame(frame)
    frame = 0
  }
  const run = () => {
    stop()
    missed = draw()
    for (const url of missed) load(url).waiting.add(again)
  }
  run()
  return stop
}

const indexes = new Map<string, StoredSpriteIndex | undefined>()

function spriteIndexOf({ spriteIndexJson }: MixClip): StoredSpriteIndex | undefined {
  if (!spriteIndexJson) return undefined
  if (!indexes.has(spriteIndexJson)) indexes.set(spriteIndexJson, withoutBlackEnd(parseSpriteIndex(spriteIndexJson)))
  return indexes.get(spriteIndexJson)
}

/** For the last bit of a film, less than half an interval, an index lists a cell that its sheet leaves black. */
function withoutBlackEnd(index: StoredSpriteIndex | undefined): StoredSpriteIndex | undefined {
  const { frames = [], duration = Number.POSITIVE_INFINITY, interval = 0 } = index ?? {}
  const last = frames.at(-1)
  const isBlack = last && frames.length > 1 && duration - last.time < interval / 2
  return index && isBlack ? { ...index, frames: frames.slice(0, -1) } : index
}

export interface Still {
  url: string
  /** Without one the whole picture shows. */
  cell?: SpriteFrame & { width: number; height: number }
}

/** What a clip shows at a time of its source, in seconds: a frame of its sprite sheets, else its cover. */
export function stillsOf(clip: MixClip): ((seconds: number) => Still | undefined) | undefined {
  const index = spriteIndexOf(clip)
  const sheet = clip.spriteSheetUrls?.[0] || clip.previewSpriteUrl
  if (index && sheet) {
    const sheets = spriteSheetUrls(sheet, index)
    const size = { width: index.thumbWidth ?? 180, height: index.thumbHeight ?? 320 }
    const start = ticksToSeconds(clip.sourceStart)
    const end = start + ticksToSeconds(clip.sourceDuration)
    // A clip that begins between two frames shows its own first one, not the last of what it was cut from.
    const first = index.frames.find(({ time }) => time >= start && time < end)?.time ?? start
    return (seconds) => {
      const frame = spriteFrameAt(Math.max(seconds, first), index)
      const url = frame && sheets[frame.sheet]
      return url ? { url, cell: { ...frame, ...size } } : undefined
    }
  }
  const cover = clip.thumbnailUrl
  return cover ? () => ({ url: cover }) : undefined
}
