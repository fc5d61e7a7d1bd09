import {
  type EasyMixBgm,
  type EasyMixBgmEntry,
  type EasyMixClonedVoice,
  type EasyMixClonedVoiceEntry,
  type EasyMixDocument,
  type EasyMixLocalVideo,
  type EasyMixSelection,
  type EasyMixVideoEntry,
  easyMixAssetSource,
  isLocalFilePath,
  type StoredVideos,
} from './records'

const atLeastZero = (seconds: number | undefined): number => Math.max(0, seconds || 0)

/** Nothing for a video that could not be found again. */
function videoEntry(video: EasyMixLocalVideo): EasyMixVideoEntry | undefined {
  const { id, name, path } = video
  const shown = { name: name || '', durationSeconds: atLeastZero(video.durationSeconds) }
  if (!id) return undefined
  if (easyMixAssetSource(video) === 'local')
    return isLocalFilePath(path) ? { id, source: 'local', path: path.trim(), ...shown } : undefined
  const cloudFileId = Number(id)
  if (!Number.isFinite(cloudFileId) || cloudFileId <= 0) return undefined
  return { id: String(cloudFileId), source: 'cloud', cloudFileId, ...shown }
}

function voiceEntry(voice: EasyMixClonedVoice): EasyMixClonedVoiceEntry {
  const { id, name, userVoiceId, ossKey, durationSeconds, path } = voice
  return {
    id,
    name: name || '克隆音色',
    ...(userVoiceId && { userVoiceId }),
    ossKey: ossKey || '',
    ...(durationSeconds !== undefined && { durationSeconds }),
    ...(isLocalFilePath(path) && { path: path.trim() }),
  }
}

function bgmEntry(bgm: EasyMixBgm): EasyMixBgmEntry | undefined {
  const { id, name, url, coverUrl, path } = bgm
  const durationSeconds = atLeastZero(bgm.durationSeconds)
  const source = bgm.source ?? (isLocalFilePath(path) ? 'local' : 'catalog')
  if (source === 'local')
    return isLocalFilePath(path)
      ? { id, source, name: name || '导入BGM', durationSeconds, path: path.trim() }
      : undefined
  return { id, source, name: name || 'BGM', durationSeconds, ...(url && { url }), ...(coverUrl && { coverUrl }) }
}

export function buildEasyMixDocument(selection: EasyMixSelection): EasyMixDocument {
  const videosByShot: StoredVideos = {}
  for (const [shotId, videos] of Object.entries(selection.localByShot)) {
    const entries = videos.flatMap((video) => videoEntry(video) ?? [])
    if (shotId && entries.length) videosByShot[shotId] = entries
  }
  const cloned = selection.clonedVoices.filter((voice) => voice.ossKey || voice.userVoiceId).map(voiceEntry)
  const marked = Object.entries(selection.useOriginalVideoByShot).filter(([shotId, isUsed]) => shotId && isUsed)
  return {
    videosByShot,
    voices: {
      catalogVoiceIds: selection.selectedVoiceIds.filter((id) => id > 0),
      cloned,
      selectedCloneIds: selection.selectedCloneVoiceIds.filter((id) => cloned.some((voice) => voice.id === id)),
    },
    bgms: selection.selectedBgmIds.flatMap((id) => {
      const bgm = selection.selectedBgmById[id]
      return (bgm && bgmEntry(bgm)) ?? []
    }),
    ...(marked.length && {
      useOriginalVideoByShot: Object.fromEntries(marked.map(([shotId]) => [shotId, true as const])),
    }),
  }
}
