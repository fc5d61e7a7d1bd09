import type { MaterialPayload } from '../../../../common/material'
import type { CloudItem, CloudUploadType, LibraryItem } from '../../../../common/records/cloud'
import { translate } from '../../../i18n/translate'
import { cloudItemToMaterialPayload, durationFromIndexJson } from '../../material/cloud-item'
import type { MusicPreviewItem } from '../../music/use-music-preview'

/** Cloud upload type of music and audio. */
export const AUDIO_UPLOAD_TYPE: CloudUploadType = 4

/** An upper bound does not belong to its range. */
export const MUSIC_DURATION_FILTERS = [
  { id: '0-10', label: '0-10s', from: 0, to: 10 },
  { id: '10-30', label: '10-30s', from: 10, to: 30 },
  { id: '30-60', label: '30-60s', from: 30, to: 60 },
  { id: '60+', label: '60s+', from: 60, to: Number.POSITIVE_INFINITY },
] as const
export type MusicDurationFilterId = (typeof MUSIC_DURATION_FILTERS)[number]['id']

export function matchesDurationFilter(seconds: number | undefined, filter: MusicDurationFilterId | null): boolean {
  if (filter === null) return true
  if (seconds === undefined || !Number.isFinite(seconds)) return false
  const range = MUSIC_DURATION_FILTERS.find(({ id }) => id === filter)
  return !range || (seconds >= range.from && seconds < range.to)
}

const metaOf = ({ extension }: CloudItem): string => extension || translate('mixAudio.metaMusic')

/** A sound of the cloud for a music track; nothing for folders and files without an address. */
export function cloudAudioPayload(item: CloudItem): MaterialPayload | undefined {
  const payload = cloudItemToMaterialPayload(item)
  return payload && { ...payload, kind: 'music', meta: metaOf(item), preview: payload.file }
}

export function libraryMusicPayload(track: LibraryItem): MaterialPayload {
  const { id, name, meta = '', cover = '', file, preview, duration = 0, spriteIndexJson, spriteSheetUrls } = track
  return {
    kind: 'music',
    id,
    name,
    meta,
    cover,
    file: file || preview || '',
    preview: preview || file || '',
    durationSec: duration,
    spriteIndexJson,
    spriteSheetUrls,
    spriteUrl: spriteSheetUrls?.[0],
  }
}

export const cloudAudioPreview = (item: CloudItem): MusicPreviewItem => ({
  id: String(item.id),
  name: item.name,
  cover: item.coverUrl || item.spriteUrl || '',
  meta: metaOf(item),
  file: item.url ?? '',
  preview: item.url ?? '',
  duration: durationFromIndexJson(item),
})

export function libraryMusicPreview(track: LibraryItem): MusicPreviewItem {
  const { id, name, cover, meta, file, preview, durationSec } = libraryMusicPayload(track)
  return { id, name, cover, meta, file, preview, duration: durationSec }
}
