import type { MixClip, MixClipKind, MixProject, MixTrack } from '../../../common/records/mix-project'
import type { FileRecord, RemixTask, StoredShot } from '../../../common/records/remix'
import { freeId } from '../document/ids'
import { makeClip } from '../document/make-clip'
import { parseSpriteIndex, spriteSheetUrls } from '../document/sprites'
import { DEFAULT_FRAME_RATE, secondsToTicks, TICKS_PER_SECOND } from '../document/time'
import { TRACK_HEIGHTS } from '../document/track-height'
import { makeSlot } from '../slots/placement'
import { ensureCompositeGroup } from '../tracks/composite-group'
import {
  makeEditTrack,
  makeMusicDropTarget,
  makeStoryboardTrack,
  makeTrack,
  makeVideoDropTarget,
  NEW_VIDEO_DROP_HINT,
  VIDEO_DROP_HINT,
} from '../tracks/make-track'
import { makeVoiceLane, VOICE_PENDING_LABEL } from '../tracks/voice-groups'
import { shotScriptText, splitAtCommas, splitDurationByText, toShotMs } from './shots'

export const EMPTY_PROJECT_SECONDS = 31.2
const TICKS_PER_MS = TICKS_PER_SECOND / 1000
const SHORTEST_SHOT_MS = 100

/** A shot of the task and the slot made for it. */
interface ShotSlot {
  shot: StoredShot
  slot: MixClip
  sourceStart: number
}

const shotLength = (shot: StoredShot): number => {
  const spanned = toShotMs(shot.endMs) - toShotMs(shot.startMs)
  return Math.max(SHORTEST_SHOT_MS, toShotMs(shot.suggestedDurationMs) || spanned || 1000) * TICKS_PER_MS
}

function slotsOfShots(shots: readonly StoredShot[]): ShotSlot[] {
  const ids = new Set<string>()
  let start = 0
  return [...shots]
    .sort((a, b) => (a.sort ?? 0) - (b.sort ?? 0))
    .map((shot, index) => {
      const id = freeId(shot.shotId || `shot-${index}`, ids)
      ids.add(id)
      const slot = makeSlot(id, shot.shotName || `分镜 ${index + 1}`, start, shotLength(shot))
      start += slot.timelineDuration
      return { shot, slot, sourceStart: toShotMs(shot.startMs) * TICKS_PER_MS }
    })
}

/** A clip that fills its slot. */
const slotClip = (kind: MixClipKind, slot: MixClip, fields: Pick<MixClip, 'id' | 'assetId' | 'name'>): MixClip =>
  makeClip(kind, slot.timelineStart, slot.timelineDuration, { ...fields, storyboardClipId: slot.id })

/** The task's own video, cut into one candidate for each slot. */
function originalVideoTrack(taskId: number, video: FileRecord, slots: readonly ShotSlot[], muted: boolean): MixTrack {
  const assetId = `task-${taskId}-video`
  const filmed = slots.filter(({ shot }) => !shot.noSourceVideo)
  const filmedLength = filmed.reduce((sum, { slot }) => sum + slot.timelineDuration, 0)
  const ends = filmed.map(({ shot, slot, sourceStart }) =>
    Math.max(toShotMs(shot.endMs) * TICKS_PER_MS, sourceStart + slot.timelineDuration),
  )
  const clips = slots.flatMap(({ shot, slot, sourceStart }, index): MixClip[] => {
    if (shot.noSourceVideo) return []
    const name = video.name || '原视频'
    const clip = slotClip('video', slot, { id: `${assetId}-${index}`, assetId, name })
    return [
      {
        ...clip,
        sourceStart,
        sourceTotalDuration: Math.max(filmedLength, ...ends),
        mediaUrl: video.url,
        ...(video.coverUrl && { thumbnailUrl: video.coverUrl }),
        ...(muted && { audioMuted: true }),
      },
    ]
  })
  const track = makeTrack(assetId, 'video', '原视频', TRACK_HEIGHTS.video, clips)
  return { ...track, preserveName: true, muted }
}

/** The task's own voice with its subtitles; hand-added shots have no part in it and wait for a voice of their own. */
function originalVoiceLanes(taskId: number, audioUrl: string, slots: readonly ShotSlot[]): [MixTrack, MixTrack] {
  const groupId = `task-${taskId}-voice`
  const voices: MixClip[] = []
  const subtitles: MixClip[] = []
  slots.forEach(({ shot, slot, sourceStart }, index) => {
    const text = shotScriptText(shot)
    if (text || !shot.noSourceVideo) {
      const id = `${groupId}-audio-${index}`
      const assetId = shot.noSourceVideo ? id : groupId
      const clip = slotClip('voice', slot, { id, assetId, name: text })
      voices.push(
        shot.noSourceVideo
          ? { ...clip, speed: 1, secondaryLabel: VOICE_PENDING_LABEL }
          : {
              ...clip,
              speed: 1,
              mediaUrl: audioUrl,
              sourceStart,
              sourceTotalDuration: sourceStart + slot.timelineDuration,
              originalVoiceover: true,
            },
      )
    }
    if (text) subtitles.push(...subtitlesOf(`${groupId}-subtitle-${index}`, groupId, text, slot))
  })
  return [
    makeVoiceLane('subtitle', `${groupId}-subtitle`, groupId, '口播 1 · 字幕', undefined, subtitles),
    makeVoiceLane('audio', `${groupId}-audio`, groupId, '口播 1 · 音频', undefined, voices),
  ]
}

function subtitlesOf(idPrefix: string, assetId: string, text: string, slot: MixClip): MixClip[] {
  const parts = splitAtCommas(text)
  const lengths = splitDurationByText(slot.timelineDuration, parts)
  let start = slot.timelineStart
  return parts.map((name, index) => {
    const piece = { ...slot, timelineStart: start, timelineDuration: lengths[index] ?? 1 }
    start += piece.timelineDuration
    return slotClip('text', piece, { id: `${idPrefix}-${index}`, assetId, name })
  })
}

/** The first timeline of a task: its script as slots, its video and voice cut to them. */
export function projectFromRemixTask(task: RemixTask): MixProject {
  const slots = slotsOfShots(task.rewriteShots ?? [])
  const voice = task.audioFile?.url ? originalVoiceLanes(task.taskId, task.audioFile.url, slots) : []
  const isVoiced = voice.some((lane) => lane.kind === 'voice' && lane.clips.length > 0)
  const video = task.videoFile?.url ? [originalVideoTrack(task.taskId, task.videoFile, slots, isVoiced)] : []
  const project = ensureCompositeGroup({
    id: `remix-task-${task.taskId}`,
    duration: slots.reduce((sum, { slot }) => sum + slot.timelineDuration, 0),
    frameRate: { ...DEFAULT_FRAME_RATE },
    tracks: [
      makeVideoDropTarget(NEW_VIDEO_DROP_HINT),
      ...video,
      makeEditTrack(),
      makeStoryboardTrack(slots.map(({ slot }) => slot)),
      ...voice,
      makeMusicDropTarget('bgm-1'),
    ],
  })
  attachTaskSprites(project, task)
  return project
}

/** Gives the clips of the task's video its thumbnails; changes the project, which must be the caller's own. */
export function attachTaskSprites(project: MixProject, task: Pick<RemixTask, 'taskId' | 'videoFile'>): void {
  const video = task.videoFile
  if (!video?.spriteUrl) return
  const sheets = spriteSheetUrls(video.spriteUrl, parseSpriteIndex(video.indexJson))
  const assetId = `task-${task.taskId}-video`
  for (const track of project.tracks.filter((candidate) => candidate.kind === 'video')) {
    for (const clip of track.clips) {
      const isTaskVideo = clip.assetId === assetId || (!!video.url && clip.mediaUrl === video.url)
      if (clip.kind !== 'video' || !isTaskVideo) continue
      clip.previewSpriteUrl = video.spriteUrl
      clip.spriteIndexJson = video.indexJson || undefined
      clip.spriteSheetUrls = sheets
    }
  }
}

/** The template that the editor shows without a task. */
export const createEmptyProject = (): MixProject =>
  ensureCompositeGroup({
    id: 'mix-project-v04',
    duration: secondsToTicks(EMPTY_PROJECT_SECONDS),
    frameRate: { ...DEFAULT_FRAME_RATE },
    tracks: [
      makeVideoDropTarget(VIDEO_DROP_HINT),
      makeEditTrack(),
      makeTrack('sticker-1', 'sticker', '贴纸', TRACK_HEIGHTS.sticker),
      makeStoryboardTrack(),
      makeTrack('text-free', 'text', '文本', TRACK_HEIGHTS.text),
      makeMusicDropTarget('bgm-1'),
    ],
  })
