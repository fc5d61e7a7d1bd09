// From the stored document back to what the page shows: cloud videos are looked up again, files of this machine are
// registered again for playing.
import type { CloudItem } from '../../../../common/records/cloud'
import { listUserVoices } from '../../../voice/user-voices'
import { cloudItemToEasyMixLocalVideo } from './material-payloads'
import type {
  EasyMixBgm,
  EasyMixBgmEntry,
  EasyMixClonedVoice,
  EasyMixClonedVoiceEntry,
  EasyMixDocument,
  EasyMixLocalVideo,
  EasyMixSelection,
  EasyMixVideoEntry,
  StoredVideos,
} from './records'

export interface ResolvedEasyMixDocument extends EasyMixSelection {
  skippedVideos: number
  skippedBgms: number
  /** Cloud videos that could not be asked for: they may still be there, so saving must not drop them. */
  unansweredVideos: StoredVideos
}

export interface ResolveOptions {
  /** Without it every stored catalogue voice stays. */
  validCatalogVoiceIds?: ReadonlySet<number>
}

const cloudIdOf = ({ cloudFileId, id }: EasyMixVideoEntry): number => cloudFileId ?? Number(id)

/** Nothing when the drive gave no answer. */
async function findCloudItems(entries: readonly EasyMixVideoEntry[]): Promise<Map<number, CloudItem> | undefined> {
  const ids = new Set(entries.map(cloudIdOf).filter((id) => Number.isFinite(id) && id > 0))
  if (!ids.size) return new Map()
  try {
    const answer = await window.cloud.query({ ids: [...ids] })
    return answer.ok ? new Map(answer.data.items.map((item) => [item.id, item])) : undefined
  } catch {
    return undefined
  }
}

async function restoreLocalVideo({ id, path, name }: EasyMixVideoEntry): Promise<EasyMixLocalVideo | undefined> {
  if (!path?.trim()) return undefined
  try {
    const answer = await window.easyMix.prepareLocalVideo({ id, path: path.trim() })
    return answer.ok ? { ...answer.video, name: answer.video.name || name, loading: false } : undefined
  } catch {
    return undefined
  }
}

async function registerFile(id: string, path: string | undefined) {
  if (!path?.trim()) return undefined
  try {
    const answer = await window.easyMix.registerLocalMedia({ id, path: path.trim() })
    return answer.ok ? answer : undefined
  } catch {
    return undefined
  }
}

async function restoreVoices(entries: readonly EasyMixClonedVoiceEntry[]): Promise<EasyMixClonedVoice[]> {
  const answer = entries.some(({ userVoiceId }) => userVoiceId) && (await listUserVoices().catch(() => undefined))
  const known = answer ? answer.voices : []
  const restored: EasyMixClonedVoice[] = []
  for (const entry of entries) {
    const file = await registerFile(entry.id, entry.path)
    const sample = known.find(({ id }) => id === entry.userVoiceId)?.previewAudioUrl
    restored.push({ ...entry, ossKey: entry.ossKey || '', previewUrl: file?.playUrl ?? sample ?? '' })
  }
  return restored
}

async function restoreBgm(entry: EasyMixBgmEntry): Promise<EasyMixBgm | undefined> {
  const { id, name, source, durationSeconds, url, coverUrl, path } = entry
  if (source === 'catalog')
    return url?.trim() ? { id, name: name || 'BGM', url, durationSeconds, coverUrl, source } : undefined
  const file = await registerFile(id, path)
  if (!file) return undefined
  const length = durationSeconds || file.durationSeconds || 0
  return { id, name: name || '导入BGM', url: file.playUrl, durationSeconds: length, path, source }
}

async function restoreVideos(videosByShot: StoredVideos) {
  const found = await findCloudItems(
    Object.values(videosByShot)
      .flat()
      .filter(({ source }) => source === 'cloud'),
  )
  const localByShot: Record<string, EasyMixLocalVideo[]> = {}
  const unansweredVideos: StoredVideos = {}
  let skippedVideos = 0
  for (const [shotId, entries] of Object.entries(videosByShot)) {
    const videos: EasyMixLocalVideo[] = []
    for (const entry of entries) {
      const item = found?.get(cloudIdOf(entry))
      const video =
        entry.source === 'local' ? await restoreLocalVideo(entry) : item && cloudItemToEasyMixLocalVideo(item)
      if (video) videos.push(video)
      else if (found || entry.source === 'local') skippedVideos++
    }
    if (videos.length) localByShot[shotId] = videos
    const unanswered = found ? [] : entries.filter(({ source }) => source === 'cloud')
    if (unanswered.length) unansweredVideos[shotId] = unanswered
  }
  return { localByShot, unansweredVideos, skippedVideos }
}

export async function resolveEasyMixDocument(
  { videosByShot, voices, bgms, useOriginalVideoByShot = {} }: EasyMixDocument,
  { validCatalogVoiceIds }: ResolveOptions = {},
): Promise<ResolvedEasyMixDocument> {
  const [videos, clonedVoices] = await Promise.all([restoreVideos(videosByShot), restoreVoices(voices.cloned)])
  const restoredBgms: EasyMixBgm[] = []
  for (const entry of bgms) restoredBgms.push(...[(await restoreBgm(entry)) ?? []].flat())
  const cloneIds = clonedVoices.map(({ id }) => id)
  return {
    ...videos,
    selectedVoiceIds: voices.catalogVoiceIds.filter((id) => validCatalogVoiceIds?.has(id) ?? true),
    clonedVoices,
    selectedCloneVoiceIds: voices.selectedCloneIds?.filter((id) => cloneIds.includes(id)) ?? cloneIds,
    selectedBgmIds: restoredBgms.map(({ id }) => id),
    selectedBgmById: Object.fromEntries(restoredBgms.map((bgm) => [bgm.id, bgm])),
    skippedBgms: bgms.length - restoredBgms.length,
    useOriginalVideoByShot: { ...useOriginalVideoByShot },
  }
}
