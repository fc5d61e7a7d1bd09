// What a task was made from, as the form shows it.
import type { CloneTask } from '../../../../common/records/clone'
import type { FileRecord } from '../../../../common/records/remix'
import type { SourceDraft } from '../document/form-draft'
import { type ReplicateFormState, ratioOf } from '../document/replicate-form'
import { FILE_FORMAT, type SlotAsset, slotAssetOf } from '../document/slot-asset'
import type { ImageSlotKind } from '../document/slots'
import { parsePlaybackSettings } from '../players/result-tracks'

const SAME_LENGTH_SECONDS = 2

const assetsOf = (files: readonly (FileRecord | undefined)[], fileFormat: number): SlotAsset[] =>
  files.flatMap((file) => (file?.id ? slotAssetOf(file, fileFormat) : []))

const taskSlotAssets = (task: CloneTask, slotCode: ImageSlotKind | 'source_video'): SlotAsset[] =>
  assetsOf(
    (task.media ?? [])
      .filter((entry) => entry.slotCode === slotCode)
      .toSorted((a, b) => (a.sortOrder ?? 0) - (b.sortOrder ?? 0))
      .map(({ file }) => file),
    slotCode === 'source_video' ? FILE_FORMAT.video : FILE_FORMAT.image,
  )

function snapshotSeconds({ inputSnapshot }: CloneTask): number {
  try {
    return Number(JSON.parse(inputSnapshot ?? '')?.sourceDurationMs) / 1000 || 0
  } catch {
    return 0
  }
}

function sourceOfTask(task: CloneTask, kept: SourceDraft | undefined, current: SourceDraft | null): SourceDraft | null {
  const files = (task.sourceSegments ?? []).map(({ file }) => file)
  const segments = files.some(Boolean) ? assetsOf(files, FILE_FORMAT.video) : taskSlotAssets(task, 'source_video')
  const durationSec = task.duration || segments.reduce((sum, segment) => sum + segment.durationSec, 0)
  const segmentIds = segments.map(({ id }) => id)
  const origin = task.sourceOrigin?.file
  if (origin?.url) {
    const { id: originId, name, url: previewUrl } = origin
    return { name, durationSec, previewUrl, originId, segmentIds: segmentIds.length ? segmentIds : [originId] }
  }
  const [first] = segments
  if (first) return { name: first.name, durationSec, previewUrl: first.url, segmentIds }
  if (kept) return kept
  const seconds = snapshotSeconds(task)
  const isOther = seconds > 0 && Math.abs(seconds - (current?.durationSec ?? 0)) > SAME_LENGTH_SECONDS
  return isOther ? null : current
}

/** `kept` is the source with which this page made the task. */
export function taskForm(
  task: CloneTask,
  form: ReplicateFormState,
  kept: SourceDraft | undefined,
): Partial<ReplicateFormState> {
  const { voiceVolume, bgmVolume } = parsePlaybackSettings(task)
  const [voice = null] = assetsOf([task.voiceFile], FILE_FORMAT.audio)
  const [bgm = null] = assetsOf([task.bgmFile], FILE_FORMAT.audio)
  return {
    prompt: task.prompt ?? '',
    ratio: ratioOf(task.ratio),
    modelCode: task.modelCode || form.modelCode,
    resolution: task.resolution || form.resolution,
    audio: task.audio !== 0,
    source: sourceOfTask(task, kept, form.source),
    products: taskSlotAssets(task, 'product'),
    persons: taskSlotAssets(task, 'person'),
    backgrounds: taskSlotAssets(task, 'background'),
    voice,
    bgm,
    voiceVolume,
    bgmVolume,
    projectId: task.catalogId || form.projectId,
  }
}
