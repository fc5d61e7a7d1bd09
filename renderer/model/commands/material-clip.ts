// Library items as clips.
import type { MaterialKind, MaterialPayload } from '../../../common/material'
import type { MixClip } from '../../../common/records/mix-project'
import { DEFAULT_BGM_VOLUME } from '../../../common/records/variant'
import { defaultStickerStyle } from '../document/clip-defaults'
import { makeClip } from '../document/make-clip'
import {
  DEFAULT_MATERIAL_TICKS,
  DEFAULT_MUSIC_TICKS,
  DEFAULT_STICKER_SECONDS,
  measuredTicks,
  secondsToTicks,
} from '../document/time'

const SHAPES = {
  materials: { kind: 'video', ticks: DEFAULT_MATERIAL_TICKS },
  music: { kind: 'audio', ticks: DEFAULT_MUSIC_TICKS },
  sticker: { kind: 'sticker', ticks: secondsToTicks(DEFAULT_STICKER_SECONDS) },
} as const satisfies Record<MaterialKind, object>

export interface NewClip {
  id: string
  /** Rises with every import. */
  importOrder: number
}

export const materialTicks = ({ kind, durationSec }: Pick<MaterialPayload, 'kind' | 'durationSec'>): number =>
  measuredTicks(durationSec) ?? SHAPES[kind].ticks

function mediaFields(item: MaterialPayload): Partial<MixClip> {
  const { file, cover, preview, meta, spriteIndexJson, spriteSheetUrls } = item
  if (item.kind === 'sticker') {
    return { mediaUrl: file, thumbnailUrl: cover || preview, stickerStyle: defaultStickerStyle() }
  }
  const media = { mediaUrl: file, thumbnailUrl: cover, mediaMeta: meta, spriteIndexJson, spriteSheetUrls }
  if (item.kind === 'materials') return { ...media, previewSpriteUrl: preview }
  const previewSpriteUrl = item.spriteUrl || spriteSheetUrls?.[0]
  return { ...media, previewSpriteUrl, secondaryLabel: meta, volume: DEFAULT_BGM_VOLUME }
}

const isFilled = (value: unknown): boolean =>
  value !== undefined && value !== null && value !== '' && !isEmptyList(value)
const isEmptyList = (value: unknown): boolean => Array.isArray(value) && value.length === 0

/** The clip that plays all of an item; what the item lacks is left out. */
export function clipOfMaterial(
  item: MaterialPayload,
  { id, importOrder }: NewClip,
  start: number,
  length = materialTicks(item),
): MixClip {
  const { kind } = SHAPES[item.kind]
  const media = Object.entries(mediaFields(item)).filter(([, value]) => isFilled(value))
  return makeClip(kind, start, length, {
    id,
    assetId: item.id || id,
    name: item.name || (kind === 'sticker' ? '贴纸' : ''),
    importOrder,
    ...Object.fromEntries(media),
  })
}
