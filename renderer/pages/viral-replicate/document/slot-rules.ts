import { translate } from '../../../i18n/translate'
import {
  ASSET_UPLOAD_SIZE_LIMITS,
  SOURCE_VIDEO_MAX_SECONDS,
  SOURCE_VIDEO_MIN_SECONDS,
} from '../../../library/asset-picker/asset-kinds'
import { isAudioFile } from '../../../library/material/cloud-item'
import type { SlotAsset } from './slot-asset'
import type { SlotKind } from './slots'

const MEBIBYTE = 1024 ** 2
const VIDEO_EXTENSIONS = ['mp4', 'mov', 'webm']
const TRACK_EXTENSIONS = [...VIDEO_EXTENSIONS, 'mp3', 'wav', 'm4a']
const TRACKS = {
  voice: { label: 'aiFilm.slot.referenceAudio', mb: 10, min: 5, max: 60 },
  bgm: { label: 'aiFilm.slot.bgm', mb: 15, min: 1, max: 180 },
} as const

function sourceFault({ extension, fileSize, durationSec }: SlotAsset): string | undefined {
  if (extension && !VIDEO_EXTENSIONS.includes(extension)) return translate('aiFilm.err.videoFormat')
  if (fileSize > ASSET_UPLOAD_SIZE_LIMITS.video) return translate('aiFilm.err.videoSize')
  const seconds = Math.round(durationSec)
  const range = { min: SOURCE_VIDEO_MIN_SECONDS, max: SOURCE_VIDEO_MAX_SECONDS }
  // A length that can't be read is left to the backend.
  if (seconds > 0 && (seconds < range.min || seconds > range.max)) return translate('aiFilm.err.videoDuration', range)
  return undefined
}

function trackFault(kind: keyof typeof TRACKS, asset: SlotAsset): string | undefined {
  const { mb, min, max, ...text } = TRACKS[kind]
  const label = translate(text.label)
  if (asset.extension && !TRACK_EXTENSIONS.includes(asset.extension))
    return translate('aiFilm.err.audioTrackFormat', { label })
  if (isAudioFile({ ...asset, folder: false }) && asset.fileSize > mb * MEBIBYTE)
    return translate('aiFilm.err.audioTrackSize', { label, mb })
  if (!asset.durationSec) return translate('aiFilm.err.audioTrackUnreadable', { label })
  const seconds = Math.round(asset.durationSec)
  if (seconds < min || seconds > max) return translate('aiFilm.err.audioTrackDuration', { label, min, max })
  return undefined
}

/** Why a file can't stand in this slot, for the user; nothing when it can. */
export function validateSlotAsset(kind: SlotKind, asset: SlotAsset): string | undefined {
  if (kind === 'source') return sourceFault(asset)
  if (kind === 'voice' || kind === 'bgm') return trackFault(kind, asset)
  return asset.fileSize > ASSET_UPLOAD_SIZE_LIMITS.image ? translate('aiFilm.err.imageSize') : undefined
}
