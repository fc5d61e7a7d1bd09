// Stills of materials' videos for cards that have no picture of their own.
import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { objects } from '../../bridge/objects'
import type { CoverFrameItem } from '../../common/records/compose'
import { handle } from '../core/channels'
import { reasonOf } from '../core/failures'
import { getCompositionFolder, toCompositionMediaUrl } from './composition-folder'
import { extractVideoCoverWebp } from './covers'
import { ensureMediaCached } from './media-cache'

const COVER_FRAME_MAX_WIDTH = 720
const MAX_FRAMES_PER_REQUEST = 24
const FRAME_CONCURRENCY = 4

const pendingFrames = new Map<string, Promise<string>>()

async function makeFrame({ url, materialId }: CoverFrameItem, time: string): Promise<string> {
  const { filePath } = await ensureMediaCached({ materialId, url })
  const folder = getCompositionFolder()
  await mkdir(folder, { recursive: true })
  const name = createHash('sha1').update(`${filePath}|${time}`).digest('hex').slice(0, 24)
  const frame = path.join(folder, `quorix-frame-${name}.webp`)
  if (!existsSync(frame))
    await extractVideoCoverWebp(filePath, frame, Number(time), { maxWidth: COVER_FRAME_MAX_WIDTH })
  return toCompositionMediaUrl(frame)
}

/** The address of a still; requests for the same one share the work. */
export function coverFrameFor(item: CoverFrameItem): Promise<string> {
  const seconds = Number(item.atSeconds)
  const time = (Number.isFinite(seconds) ? Math.max(0, seconds) : 0).toFixed(2)
  const key = `${item.url}|${time}`
  const pending = pendingFrames.get(key)
  if (pending) return pending
  const frame = makeFrame(item, time).finally(() => pendingFrames.delete(key))
  pendingFrames.set(key, frame)
  return frame
}

const isItem = (item?: Partial<CoverFrameItem>): item is CoverFrameItem =>
  typeof item?.key === 'string' && typeof item.url === 'string'

async function requestMaterialCovers(items: unknown) {
  const wanted = (Array.isArray(items) ? items : []).filter(isItem).slice(0, MAX_FRAMES_PER_REQUEST)
  const frames: { key: string; coverUrl: string }[] = []
  const failures: { key: string; error: string }[] = []
  const next = wanted.values()
  const work = async () => {
    for (const item of next) {
      try {
        frames.push({ key: item.key, coverUrl: await coverFrameFor(item) })
      } catch (failure) {
        failures.push({ key: item.key, error: reasonOf(failure) })
      }
    }
  }
  await Promise.all(Array.from({ length: FRAME_CONCURRENCY }, work))
  return { ok: true as const, frames, failures }
}

export const registerMaterialCoverIpc = (): void =>
  handle(objects.timeline.requestMaterialCovers, (_page, request) => requestMaterialCovers(request?.items))
