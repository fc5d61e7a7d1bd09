// What an editor page does on the way from a recognised video to variants, with the timeline's own functions.
import type { MaterialPayload } from '../../common/material'
import type { MixProject } from '../../common/records/mix-project'
import type { ExportVariant } from '../../common/records/variant'
import type { IpcResult } from '../../common/result'
import { cloudItemToMaterialPayload } from '../../renderer/library/material/cloud-item'
import { addMusicTrack } from '../../renderer/model/commands/drop'
import { importMaterialsToSlot } from '../../renderer/model/commands/import-to-slot'
import { addStickerAtStart } from '../../renderer/model/commands/insert'
import { setStoryboardTransition } from '../../renderer/model/commands/styles'
import { importTtsLines } from '../../renderer/model/commands/voice-import'
import { slotsOf } from '../../renderer/model/document/lookup'
import { isSubtitleLane } from '../../renderer/model/document/track-rules'
import { openTaskProject } from '../../renderer/model/reader/read-project'
import { storedTimeline } from '../../renderer/model/reader/stored-timeline'
import { applyTextStyle } from '../../renderer/model/tracks/text-style'
import { toExportVariant } from '../../renderer/model/variants/export-form'
import { generatePreviewVariants } from '../../renderer/model/variants/generate'
import { pickKeywordIndexes } from '../../renderer/model/variants/keyword-pick'
import { loadTtsVoices, newClientUuid, probeAudioDuration, runTtsBatch } from '../../renderer/voice/tts-client'

/**
 * Turns a failed reply into a thrown error with the reply's own message, so that the callers below
 * deal with data alone.
 */
function dataOf<T>(reply: IpcResult<T>): T {
  if (!reply.ok) throw new Error(reply.error)
  return reply.data
}

async function driveVideos(): Promise<MaterialPayload[]> {
  // Oldest first, so that files added later do not change which videos the slots get, as long as
  // the first twenty stay the same. No second page is asked for.
  const order = { sortField: 'createTime', sortOrder: 'asc' } as const
  const { items } = dataOf(await window.cloud.allFiles({ mediaType: 'video', ...order, page: 1, size: 20 }))
  // Items for which there is no payload fall out here, so fewer may come back than the drive
  // listed.
  return items.flatMap((item) => cloudItemToMaterialPayload(item) ?? [])
}

async function addMaterials(project: MixProject): Promise<MixProject> {
  const videos = await driveVideos()
  if (videos.length < 3) throw new Error('The drive holds too few videos')
  // Each import works on the project that the one before returned, while the slots and their
  // starts are those of the project as it came in.
  return slotsOf(project).reduce((current, slot, index) => {
    // Three videos in a row for each slot, starting over at the end of the list. With five videos,
    // slot 0 takes 0, 1, 2 and slot 1 takes 3, 4, 0. The check for three videos above keeps the
    // three of one slot different from each other.
    const chosen = [0, 1, 2].map((step) => videos[(3 * index + step) % videos.length] as MaterialPayload)
    const prefix = `road-${index}`
    return importMaterialsToSlot(current, '', chosen, slot.timelineStart, prefix, 3 * index, slot.id).project
  }, project)
}

async function speakScript(project: MixProject, lines: string[]): Promise<MixProject> {
  const { voices } = await loadTtsVoices()
  const [voice] = voices
  if (!voice) throw new Error('There is no voice')
  const { voiceId, voiceName } = voice
  // One line for each slot, from the start again when there are more slots than lines: two lines
  // on three slots give 0, 1, 0. An empty list gives every slot an empty text.
  const items = slotsOf(project).map((_, index) => ({
    clientUuid: newClientUuid(),
    text: lines[index % lines.length] ?? '',
    voiceId,
  }))
  const spoken = await runTtsBatch(items, { persist: 1 })
  // Replies are matched to slots by position, so the batch has to answer in the order of its
  // items. The lengths are probed from the audio at the same time, and Promise.all keeps the rows
  // in slot order.
  const rows = await Promise.all(
    slotsOf(project).map(async (slot, index) => {
      const { audioUrl = '', clientUuid = '', sourceText: text = '' } = spoken[index] ?? {}
      const line = { text, audioUrl, clientUuid, voiceId, voiceName, durationSec: await probeAudioDuration(audioUrl) }
      return { storyboardClipId: slot.id, lines: [line] }
    }),
  )
  return importTtsLines(project, rows)
}

function highlightKeywords(project: MixProject): MixProject {
  // The clips are gathered once, before any style is applied; their ids then lead to the same
  // clips in each new project.
  const subtitles = project.tracks.filter(isSubtitleLane).flatMap((track) => track.clips)
  const highlighted = subtitles.reduce(
    (current, clip) => applyTextStyle(current, clip.id, { keywords: pickKeywordIndexes(clip.name) }, false),
    project,
  )
  // Puts new settings in place of the old ones as a whole; nothing of the former subtitleSettings
  // is merged in.
  return { ...highlighted, subtitleSettings: { mode: 'keyword' } }
}

async function decorate(project: MixProject): Promise<MixProject> {
  const stickers = await window.sticker.categories()
  const category = stickers.ok ? stickers.categories[0] : undefined
  // Without a category nothing is asked for, and the missing sticker is reported by the one check
  // below, as is a failed reply.
  const assets = category && (await window.sticker.assets({ sourceCategoryId: category.sourceCategoryId }))
  const sticker = assets?.ok ? assets.stickers[0] : undefined
  const music = await window.library.list({ kind: 'music' })
  const song = music.ok ? music.page.items[0] : undefined
  if (!sticker || !song) throw new Error('The libraries are empty')
  const withSticker = addStickerAtStart(project, {
    assetId: String(sticker.id),
    name: sticker.title,
    mediaUrl: sticker.assetUrl,
    thumbnailUrl: sticker.previewUrl,
  })
  const payload: MaterialPayload = {
    kind: 'music',
    id: song.id,
    name: song.name,
    meta: song.meta ?? '',
    cover: '',
    file: song.file ?? '',
    preview: '',
    durationSec: song.duration ?? 0,
  }
  const withMusic = addMusicTrack(withSticker, payload, 'road-music', 1)
  // The first slot gets no transition, as none comes before it: four slots get three fades.
  return slotsOf(withMusic)
    .slice(1)
    .reduce((current, slot) => {
      return setStoryboardTransition(current, slot.id, { type: 'fade', durationSeconds: 0.5 })
    }, withMusic)
}

async function buildProject(taskId: number, lines: string[]): Promise<MixProject> {
  const task = await window.remix.getTask(taskId, { includeJson: true })
  // The order matters: highlightKeywords sees only the subtitle clips that are there once
  // speakScript is done. The result is handed back unsaved, so a caller that wants to open it
  // later has to pass it to save first.
  const withMaterials = await addMaterials(openTaskProject(task))
  const spoken = await speakScript(withMaterials, lines)
  return decorate(highlightKeywords(spoken))
}

async function save(taskId: number, project: MixProject): Promise<void> {
  await window.remix.saveEdit({ taskId, editJson: { ...storedTimeline(project) } })
}

/** Opens the saved timeline as an editor does. */
async function open(taskId: number): Promise<MixProject> {
  // Asks without includeJson, unlike buildProject, but reads the reply with the same
  // openTaskProject.
  return openTaskProject(await window.remix.getTask(taskId))
}

/**
 * As map calls it, toExportVariant also receives the index of the variant as its second argument.
 */
const variants = (project: MixProject, maxVariants: number): ExportVariant[] =>
  generatePreviewVariants(project, { maxVariants }).map(toExportVariant)

/**
 * Window takes its type from this object, so a function added here is known to callers without a
 * second declaration.
 */
const road = { buildProject, save, open, variants }
declare global {
  interface Window {
    road: typeof road
  }
}
// Loading the module is what puts the functions within reach of code that runs in the page.
window.road = road
