// Clips of stored documents: whatever a field holds, behind this file it has the type and range that its record names.
import type { MixClip, MixClipKind, MixTrackKind, StickerStyle, TextStyle } from '../../../common/records/mix-project'
import { BOX_SCALE_RANGE, TEXT_RANGES } from '../../../common/text/style'
import { normalizeTransition } from '../../../common/transitions'
import { type Fields, isRecord } from '../../../common/values'
import { normalizeCompositeVideoTransform, videoAdjustOrNone, videoTransformOrNone } from '../../../common/video-look'
import { CLIP_COLORS, defaultStickerStyle, SLOT_COLOR } from '../document/clip-defaults'
import { speedOf } from '../document/lookup'
import {
  type FieldReader,
  flag,
  number,
  oneOf,
  readersOf,
  readFields,
  readTicks,
  text,
  texts,
  within,
} from './read-fields'

const recordWith =
  (read: (value: Fields) => unknown): FieldReader =>
  (value) =>
    isRecord(value) ? read(value) : undefined

/** A style may name only some fields: the others follow the defaults at the time of drawing. */
const TEXT_STYLE_FIELDS = readersOf<TextStyle>({
  ...Object.fromEntries(Object.entries(TEXT_RANGES).map(([field, [min, max]]) => [field, within(min, max)])),
  fontFamily: text,
  color: text,
  fontStyle: oneOf('italic', 'normal'),
  textDecoration: oneOf('underline', 'none'),
  textAlign: oneOf('left', 'center', 'right'),
  verticalAlign: oneOf('top', 'middle', 'bottom'),
  boxAuto: flag,
  boxWidth: number,
  boxHeight: number,
  boxScaleX: within(...BOX_SCALE_RANGE),
  boxScaleY: within(...BOX_SCALE_RANGE),
  stroke: flag,
  strokeColor: text,
  background: flag,
  backgroundMode: oneOf('contain', 'tight'),
  backgroundColor: text,
  shadow: flag,
  shadowColor: text,
  keywords: (value) => (Array.isArray(value) ? value.filter((item) => Number.isInteger(item) && item >= 0) : undefined),
  hidden: flag,
  easyMixSubtitle: flag,
})

const STICKER_STYLE_FIELDS = readersOf<StickerStyle>({
  positionX: number,
  positionY: number,
  widthPercent: within(1, 200),
  rotation: number,
  opacity: within(0, 1),
})

const percent = within(0, 100)

const OPTIONAL_FIELDS: { [K in keyof MixClip]?: FieldReader } = {
  secondaryLabel: text,
  trimmedDuration: (value) => readTicks(value) || undefined,
  speed: (value) => speedOf({ speed: number(value) as number | undefined }),
  volume: (value) => {
    const volume = percent(value)
    return typeof volume === 'number' ? Math.round(volume) : undefined
  },
  audioMuted: flag,
  audioManualOverride: flag,
  mediaUrl: text,
  thumbnailUrl: text,
  previewSpriteUrl: text,
  spriteIndexJson: text,
  spriteSheetUrls: texts,
  mediaMeta: text,
  storyboardClipId: text,
  storyboardOrder: number,
  storyboardHidden: flag,
  importOrder: number,
  editSourceClipId: text,
  editSourceRootClipId: text,
  editSourceTrackId: text,
  editSourceTimelineStart: readTicks,
  originalVoiceover: flag,
  disabled: flag,
  compositeSynced: flag,
  voiceGroupId: text,
  textStyle: recordWith((style) => readFields(style, TEXT_STYLE_FIELDS)),
  stickerStyle: recordWith((style) => ({ ...defaultStickerStyle(), ...readFields(style, STICKER_STYLE_FIELDS) })),
  videoAdjust: recordWith(videoAdjustOrNone),
  videoTransform: recordWith(videoTransformOrNone),
  transition: normalizeTransition,
}
const FIELDS = readersOf<MixClip>(OPTIONAL_FIELDS)
const COMPOSITE_FIELDS = readersOf<MixClip>({
  ...OPTIONAL_FIELDS,
  videoTransform: recordWith(normalizeCompositeVideoTransform),
})

const CLIP_KINDS: readonly unknown[] = ['edit', 'video', 'voice', 'audio', 'text', 'sticker', 'effect', 'composite']
const KIND_ON_TRACK: Partial<Record<MixTrackKind, MixClipKind>> = {
  storyboard: 'edit',
  voice: 'voice',
  bgm: 'audio',
  text: 'text',
  sticker: 'sticker',
  effect: 'effect',
  composite: 'composite',
}

export interface ClipHome {
  kind: MixTrackKind
  isCompositeLane: boolean
}

export function readClip(stored: Fields, home: ClipHome): MixClip {
  const fields = readFields(stored, home.isCompositeLane ? COMPOSITE_FIELDS : FIELDS) as Partial<MixClip>
  const id = typeof stored.id === 'string' || typeof stored.id === 'number' ? String(stored.id) : ''
  const isKnownKind = home.kind !== 'storyboard' && CLIP_KINDS.includes(stored.kind)
  const kind = isKnownKind ? (stored.kind as MixClipKind) : (KIND_ON_TRACK[home.kind] ?? 'video')
  const length = readTicks(stored.timelineDuration) ?? readTicks(stored.placementMaxDuration) ?? 0
  // Only a candidate may be without length: there was no room for it in its slot.
  const isCandidate = home.kind === 'video' && !home.isCompositeLane && !!fields.storyboardClipId
  const timelineDuration = isCandidate ? length : Math.max(1, length)
  const sourceStart = readTicks(stored.sourceStart) ?? 0
  const sourceDuration = readTicks(stored.sourceDuration) ?? Math.round(timelineDuration * speedOf(fields))
  return {
    ...fields,
    id,
    assetId: typeof stored.assetId === 'string' ? stored.assetId : id,
    kind,
    name: typeof stored.name === 'string' ? stored.name : '',
    color: typeof stored.color === 'string' ? stored.color : (CLIP_COLORS[kind] ?? SLOT_COLOR),
    timelineStart: readTicks(stored.timelineStart) ?? 0,
    timelineDuration,
    sourceStart,
    sourceDuration,
    sourceTotalDuration: readTicks(stored.sourceTotalDuration) || sourceStart + sourceDuration,
    placementMaxDuration: readTicks(stored.placementMaxDuration) || timelineDuration,
    ...(timelineDuration === 0 && { storyboardHidden: true }),
  }
}
