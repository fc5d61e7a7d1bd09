// Stored documents may be old or damaged: what does not fit is dropped piece by piece.
import { finiteOr, toFiniteNumber } from '../../../../common/numbers'
import { type Fields, isRecord } from '../../../../common/values'
import {
  type EasyMixBgmEntry,
  type EasyMixClonedVoiceEntry,
  type EasyMixDocument,
  type EasyMixVideoEntry,
  isLocalFilePath,
  isNumericId,
} from './records'

const recordsIn = (value: unknown): Fields[] => (Array.isArray(value) ? value.filter(isRecord) : [])
const textOf = (value: unknown): string => (value === undefined || value === null ? '' : String(value))
const idOf = (value: unknown): string => textOf(value).trim()
const secondsOf = (value: unknown): number => Math.max(0, toFiniteNumber(value) ?? 0)
/** Only what is there, so that a field without a value stays out of the document. */
const optionalText = <Name extends string>(name: Name, value: unknown) =>
  (value === undefined || value === null ? {} : { [name]: String(value) }) as Partial<Record<Name, string>>

function parseVideo(fields: Fields): EasyMixVideoEntry | undefined {
  const id = idOf(fields.id)
  if (!id) return undefined
  const { source, cloudFileId } = fields
  const isStored = source === 'local' || source === 'cloud'
  return {
    id,
    source: isStored ? source : cloudFileId || isNumericId(id) ? 'cloud' : 'local',
    name: textOf(fields.name),
    durationSeconds: secondsOf(fields.durationSeconds),
    ...(cloudFileId !== undefined && cloudFileId !== null && { cloudFileId: Number(cloudFileId) }),
    ...optionalText('path', fields.path),
  }
}

function parseClonedVoice(fields: Fields): EasyMixClonedVoiceEntry | undefined {
  const id = idOf(fields.id)
  const ossKey = idOf(fields.ossKey)
  const userVoiceId = toFiniteNumber(fields.userVoiceId) ?? 0
  const path = textOf(fields.path)
  if (!id || !(ossKey || userVoiceId > 0)) return undefined
  return {
    id,
    name: textOf(fields.name) || '克隆音色',
    ...(userVoiceId > 0 && { userVoiceId }),
    ossKey,
    ...(fields.durationSeconds !== undefined && { durationSeconds: secondsOf(fields.durationSeconds) }),
    ...(isLocalFilePath(path) && { path: path.trim() }),
  }
}

function parseBgm(fields: Fields): EasyMixBgmEntry | undefined {
  const id = idOf(fields.id)
  if (!id) return undefined
  const isStored = fields.source === 'local' || fields.source === 'catalog'
  const source = isStored
    ? (fields.source as EasyMixBgmEntry['source'])
    : isLocalFilePath(textOf(fields.path))
      ? 'local'
      : 'catalog'
  return {
    id,
    source,
    name: textOf(fields.name) || (source === 'local' ? '导入BGM' : 'BGM'),
    durationSeconds: secondsOf(fields.durationSeconds),
    ...optionalText('url', fields.url),
    ...optionalText('path', fields.path),
    ...optionalText('coverUrl', fields.coverUrl),
  }
}

function parseVoices(value: unknown): EasyMixDocument['voices'] {
  const { catalogVoiceIds, cloned, selectedCloneIds } = isRecord(value) ? value : {}
  const ids = Array.isArray(catalogVoiceIds) ? catalogVoiceIds.map((id) => finiteOr(Number(id), 0)) : []
  return {
    catalogVoiceIds: ids.filter((id) => id > 0),
    cloned: recordsIn(cloned).flatMap((voice) => parseClonedVoice(voice) ?? []),
    ...(Array.isArray(selectedCloneIds) && { selectedCloneIds: selectedCloneIds.map(textOf).filter(Boolean) }),
  }
}

export function parseEasyMixDocument(value: unknown): EasyMixDocument {
  const stored = isRecord(value) ? value : {}
  const videos = Object.entries(isRecord(stored.videosByShot) ? stored.videosByShot : {}).map(
    ([shotId, entries]) => [shotId, recordsIn(entries).flatMap((video) => parseVideo(video) ?? [])] as const,
  )
  const marks = isRecord(stored.useOriginalVideoByShot) ? stored.useOriginalVideoByShot : {}
  const marked = Object.keys(marks).filter((shotId) => shotId && marks[shotId] === true)
  return {
    videosByShot: Object.fromEntries(videos.filter(([, entries]) => entries.length)),
    voices: parseVoices(stored.voices),
    bgms: recordsIn(stored.bgms).flatMap((bgm) => parseBgm(bgm) ?? []),
    ...((marked.length || !isRecord(value)) && {
      useOriginalVideoByShot: Object.fromEntries(marked.map((shotId) => [shotId, true as const])),
    }),
  }
}
