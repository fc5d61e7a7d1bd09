// Draws what a user might do next on a timeline. For tests that run long sequences of commands.
import type { MaterialKind, MaterialPayload } from '../../../common/material'
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import {
  clearComposite,
  clearStoryboardContent,
  deleteClip,
  deleteClips,
  storyboardContentClipIds,
} from '../commands/delete'
import { deleteTrack } from '../commands/delete-track'
import { addMusicTrack, dropMaterialPayload } from '../commands/drop'
import { setClipsDisabled, toggleVideoClipAudio } from '../commands/enable'
import { importMaterialsToSlot } from '../commands/import-to-slot'
import { addFreeText, addStickerAtStart, appendStoryboardSlot, insertCompositeText } from '../commands/insert'
import type { ClipTiming } from '../commands/move'
import { moveClip } from '../commands/move-clip'
import { moveClips } from '../commands/move-clips'
import { updateBgmSettings } from '../commands/music-settings'
import { type CopiedClip, pasteStickerClip, placeCopiedAudioClip, placeCopiedVoiceClip } from '../commands/paste'
import { pasteVideoClips, placeCopiedVideoClip } from '../commands/paste-video'
import { applyVideoAdjust, applyVideoTransform } from '../commands/picture'
import { patchTtsMedia, redubVoiceSlot } from '../commands/redub'
import { fitSpeedToSlots } from '../commands/speed-fit'
import { splitClipAt, trimEditClipAt } from '../commands/split'
import { setStickerStyle, setStoryboardTransition } from '../commands/styles'
import {
  deleteSubtitleSegment,
  mergeSubtitleSegment,
  setSubtitleSegmentKeywords,
  splitSubtitleSegment,
} from '../commands/subtitle-segments'
import { addSubtitleSegment, renameClipText } from '../commands/subtitles'
import { setCompositeCollapsed, toggleTrackFlag } from '../commands/track-flags'
import { applyVideoSettingsToClips, updateVideoSettings } from '../commands/video-settings'
import { importScriptLines, importTtsLines } from '../commands/voice-import'
import { updateVoiceSettings } from '../commands/voice-settings'
import { slotsOf } from '../document/lookup'
import { clearEditTrack, copyClipToEditTrack, copySlotToEditTrack } from '../edit-track/fill'
import { arrangeProject, DEFAULT_ARRANGE_OPTIONS } from '../tidy/arrange'
import { regroupTextTracks } from '../tracks/text-groups'
import { applyTextStyle, applyTextStyleToClips } from '../tracks/text-style'
import type { Seeded } from './seeded'

/** Ids that the editor would make. */
let made = 0
const newId = (prefix: string): string => `${prefix}-${made++}`

class Draw {
  constructor(
    readonly project: MixProject,
    readonly random: Seeded,
  ) {}

  track(isMeant: (track: MixTrack) => boolean = () => true): string {
    const tracks = this.project.tracks.filter(isMeant)
    return tracks.length > 0 && this.random.chance(0.98) ? this.random.pick(tracks).id : 'missing'
  }

  place(
    isMeant: (clip: MixClip, track: MixTrack) => boolean = () => true,
  ): { clip: MixClip; track: MixTrack } | undefined {
    const places = this.project.tracks.flatMap((track) =>
      track.clips.filter((clip) => isMeant(clip, track)).map((clip) => ({ clip, track })),
    )
    return places.length > 0 ? this.random.pick(places) : undefined
  }

  clip(isMeant?: (clip: MixClip, track: MixTrack) => boolean): string {
    return this.place(isMeant)?.clip.id ?? 'missing'
  }

  clips(isMeant?: (clip: MixClip, track: MixTrack) => boolean): string[] {
    return this.random.times(1, 4, () => this.clip(isMeant))
  }

  slot(): string {
    const slots = slotsOf(this.project)
    return slots.length > 0 ? this.random.pick(slots).id : 'missing'
  }

  /** Often the edge of some clip, where rules meet. */
  tick(): number {
    const clip = this.random.chance(0.5) ? this.place()?.clip : undefined
    if (!clip) return this.random.int(0, this.project.duration + 240000)
    return this.random.chance(0.5) ? clip.timelineStart : clip.timelineStart + clip.timelineDuration
  }

  tickInside(clip: MixClip): number {
    return clip.timelineStart + this.random.int(0, clip.timelineDuration)
  }

  material(kind: MaterialKind): MaterialPayload {
    const durationSec = this.random.pick([0, 0.3, 1.5, 4, 12])
    const file = `https://media.example/${kind}.bin`
    return { kind, id: newId('item'), name: '素材', meta: 'MP4', cover: '', file, preview: '', durationSec }
  }

  copied(isMeant: (clip: MixClip, track: MixTrack) => boolean): CopiedClip | undefined {
    const place = this.place((clip, track) => track.kind !== 'edit' && isMeant(clip, track))
    return place && { clip: place.clip, trackId: place.track.id }
  }

  speech() {
    const durationSec = this.random.pick([0, 0.8, 2.5, 9])
    return {
      audioUrl: 'https://media.example/tts.mp3',
      durationSec,
      clientUuid: newId('uuid'),
      voiceId: 7,
      voiceName: '音色',
    }
  }
}

const isKind = (kind: MixClip['kind']) => (clip: MixClip) => clip.kind === kind
const isSegment = (clip: MixClip, track: MixTrack) => clip.kind === 'text' && track.voiceLane === 'subtitle'
const isVideoCandidate = (clip: MixClip, track: MixTrack) => clip.kind === 'video' && track.kind === 'video'

function drag(draw: Draw, isTrim: boolean): MixProject {
  const { project, random } = draw
  const place = draw.place()
  if (!place) return project
  const { clip, track } = place
  const delta = random.int(-300000, 300000)
  if (!isTrim) {
    const target = random.chance(0.5)
      ? track.id
      : draw.track((other) => random.chance(0.3) || other.kind === track.kind)
    const timelineStart = random.chance(0.5) ? draw.tick() : clip.timelineStart + delta
    const pointer = random.chance(0.7) ? timelineStart + random.int(0, clip.timelineDuration) : undefined
    return moveClip(project, clip.id, track.id, target, { timelineStart }, pointer)
  }
  const speed = clip.speed ?? 1
  const timelineDuration = clip.timelineDuration + (random.chance(0.5) ? delta : -delta)
  const isHead = random.chance(0.5)
  const patch: ClipTiming = isHead
    ? {
        ...(!(track.kind === 'edit' && clip.kind === 'video') && { timelineStart: clip.timelineStart + delta }),
        timelineDuration: clip.timelineDuration - delta,
        sourceStart: clip.sourceStart + Math.round(delta * speed),
        sourceDuration: Math.round((clip.timelineDuration - delta) * speed),
      }
    : { timelineDuration, sourceDuration: Math.round(timelineDuration * speed) }
  return moveClip(project, clip.id, track.id, track.id, patch)
}

const SCOPES = ['clip', 'track', 'storyboard', 'all'] as const
const settings = ({ random }: Draw) => ({
  ...(random.chance(0.5) && { volume: random.int(-10, 130) }),
  ...(random.chance(0.8) && { speed: random.pick([0.5, 0.8, 1, 1.3, 2, 5]) }),
})

/** A command with arguments that mostly make sense. */
export const RANDOM_COMMANDS: Record<string, (draw: Draw) => MixProject> = {
  move: (draw) => drag(draw, false),
  moveAgain: (draw) => drag(draw, false),
  trim: (draw) => drag(draw, true),
  trimAgain: (draw) => drag(draw, true),
  moveClips: (draw) => {
    const clips = draw.clips((clip, track) => clip.kind !== 'edit' && track.kind !== 'edit')
    return moveClips(draw.project, clips, draw.random.int(-300000, 300000), draw.random.pick([-1, 0, 0, 0, 1]))
  },
  copySlotToEditTrack: (draw) => {
    const kind = draw.random.pick(['video', 'voice', 'text'] as const)
    const track = draw.track((other) => other.kind === kind)
    return copySlotToEditTrack(draw.project, track, draw.slot(), kind, newId('copy'))
  },
  copyClipToEditTrack: (draw) =>
    copyClipToEditTrack(
      draw.project,
      draw.clip(),
      draw.track((track) => track.kind === 'edit'),
      newId('copy'),
    ),
  clearEditTrack: ({ project }) => clearEditTrack(project),
  toggleVideoClipAudio: (draw) => toggleVideoClipAudio(draw.project, draw.clip(isKind('video'))),
  setClipsDisabled: (draw) => setClipsDisabled(draw.project, draw.clips(), draw.random.chance(0.5)),
  fitSpeedToSlots: (draw) => {
    const options = { includeHidden: draw.random.chance(0.5), allowSpeedUp: draw.random.chance(0.5) }
    const mode = draw.random.pick(['fill-single', 'fill-storyboard'] as const)
    const slotId = draw.slot()
    const clips =
      mode === 'fill-single' ? draw.clips(isVideoCandidate) : storyboardContentClipIds(draw.project, slotId, 'material')
    return fitSpeedToSlots(draw.project, new Set(clips), mode, options).project
  },
  trimEditClipAt: (draw) => {
    const place = draw.place((_, track) => track.kind === 'edit')
    if (!place) return draw.project
    return trimEditClipAt(draw.project, place.clip.id, draw.tickInside(place.clip), draw.random.pick(['left', 'right']))
  },
  splitClipAt: (draw) => {
    const place = draw.place((_, track) => track.kind === 'edit' || track.kind === 'bgm')
    return place ? splitClipAt(draw.project, place.clip.id, draw.tickInside(place.clip)) : draw.project
  },
  deleteClip: (draw) =>
    deleteClip(
      draw.project,
      draw.clip((clip) => clip.kind !== 'edit' || draw.random.chance(0.2)),
    ),
  deleteClips: (draw) =>
    deleteClips(
      draw.project,
      draw.clips((clip) => clip.kind !== 'edit' || draw.random.chance(0.2)),
    ),
  deleteTrack: (draw) => (draw.random.chance(0.4) ? deleteTrack(draw.project, draw.track()) : draw.project),
  toggleTrackFlag: (draw) => {
    const flag = draw.random.pick(['visible', 'locked', 'muted', 'textHidden'] as const)
    const track = draw.track((other) => flag !== 'locked' || other.locked || draw.random.chance(0.2))
    return toggleTrackFlag(draw.project, track, flag)
  },
  setCompositeCollapsed: (draw) => setCompositeCollapsed(draw.project, draw.random.chance(0.5)),
  clearComposite: (draw) => (draw.random.chance(0.3) ? clearComposite(draw.project) : draw.project),
  clearStoryboardContent: (draw) =>
    clearStoryboardContent(draw.project, draw.slot(), draw.random.pick(['material', 'voice'])),
  dropMaterialPayload: (draw) => {
    const kind = draw.random.pick(['materials', 'materials', 'music', 'sticker'] as const)
    const kinds = { materials: ['video', 'storyboard'], music: ['bgm'], sticker: ['sticker'] }[kind]
    const track = draw.track((other) => kinds.includes(other.kind) || draw.random.chance(0.05))
    return dropMaterialPayload(draw.project, track, draw.material(kind), draw.tick(), newId('drop'), made)
  },
  addMusicTrack: (draw) => addMusicTrack(draw.project, draw.material('music'), newId('music'), made),
  importMaterialsToSlot: (draw) => {
    const items = draw.random.times(1, 4, () => draw.material('materials'))
    const slot = draw.random.chance(0.5) ? draw.slot() : undefined
    return importMaterialsToSlot(draw.project, draw.track(), items, draw.tick(), newId('import'), made, slot).project
  },
  updateBgmSettings: (draw) =>
    updateBgmSettings(
      draw.project,
      draw.clip(isKind('audio')),
      settings(draw),
      draw.random.pick(['clip', 'track', 'all']),
    ),
  updateVoiceSettings: (draw) =>
    updateVoiceSettings(draw.project, draw.clip(isKind('voice')), settings(draw), draw.random.pick(SCOPES)),
  updateVideoSettings: (draw) =>
    updateVideoSettings(draw.project, draw.clip(isKind('video')), settings(draw), draw.random.pick(SCOPES)),
  applyVideoSettingsToClips: (draw) =>
    applyVideoSettingsToClips(draw.project, draw.clips(isKind('video')), settings(draw)),
  applyVideoAdjust: (draw) =>
    applyVideoAdjust(
      draw.project,
      draw.clips(isKind('video')),
      { brightness: draw.random.int(-60, 60) },
      { resetKeys: ['tint'] },
    ),
  applyVideoTransform: (draw) =>
    applyVideoTransform(draw.project, draw.clips(isKind('video')), { scale: draw.random.pick([100, 66, 1000]) }),
  addFreeText: (draw) =>
    regroupTextTracks(
      addFreeText(
        draw.project,
        draw.track((track) => track.kind === 'text'),
        draw.tick(),
        { minDurationTicks: 40000 },
      ),
    ),
  addStickerAtStart: (draw) => {
    const sticker = { assetId: 'sticker', name: '', mediaUrl: 'https://media.example/s.png', thumbnailUrl: '' }
    return addStickerAtStart(
      draw.project,
      { ...sticker, durationSeconds: draw.random.pick([0, 1, 5]) },
      newId('sticker'),
    )
  },
  appendStoryboardSlot: (draw) => appendStoryboardSlot(draw.project, newId('slot'), draw.random.int(1, 600000)),
  insertCompositeText: (draw) =>
    insertCompositeText(
      draw.project,
      draw.track((track) => track.compositeRole === 'text'),
      draw.random.chance(0.5) ? draw.tick() : undefined,
    ),
  pasteStickerClip: (draw) => {
    const copied = draw.copied(isKind('sticker'))
    const target = {
      clipId: newId('paste'),
      trackId: draw.track((track) => track.kind === 'sticker'),
      ticks: draw.tick(),
    }
    return copied ? pasteStickerClip(draw.project, copied, target) : draw.project
  },
  placeCopiedAudioClip: (draw) => {
    const copied = draw.copied(isKind('audio'))
    const target = { clipId: newId('paste'), trackId: draw.track((track) => track.kind === 'bgm'), ticks: draw.tick() }
    return copied ? placeCopiedAudioClip(draw.project, copied, target) : draw.project
  },
  placeCopiedVoiceClip: (draw) => {
    const copied = draw.copied((clip, track) => !!track.voiceLane && clip.kind !== 'edit')
    const target = { clipId: newId('paste'), trackId: draw.track((track) => !!track.voiceLane), ticks: draw.tick() }
    return copied ? placeCopiedVoiceClip(draw.project, copied, target) : draw.project
  },
  placeCopiedVideoClip: (draw) => {
    const copied = draw.copied(isVideoCandidate)
    const trackId = draw.track((track) => track.kind === 'video')
    const target = { clipId: newId('paste'), storyboardId: newId('paste-slot'), trackId, ticks: draw.tick() }
    return copied ? placeCopiedVideoClip(draw.project, copied, target) : draw.project
  },
  pasteVideoClips: (draw) => {
    const copies = draw.random.times(2, 5, () => draw.copied(isVideoCandidate)).filter((copied) => copied !== undefined)
    const trackId = draw.random.chance(0.7) ? draw.track((track) => track.kind === 'video') : undefined
    const target = { clipId: newId('paste'), storyboardId: newId('paste-slot'), trackId, ticks: draw.tick() }
    return pasteVideoClips(draw.project, copies, target)
  },
  addSubtitleSegment: (draw) =>
    addSubtitleSegment(
      draw.project,
      draw.track((track) => track.voiceLane === 'subtitle' || track.kind === 'edit'),
      draw.tick(),
    ),
  renameClipText: (draw) => renameClipText(draw.project, draw.clip(isKind('text')), newId('新的文字')),
  setSubtitleSegmentKeywords: (draw) =>
    setSubtitleSegmentKeywords(
      draw.project,
      draw.clip(isSegment),
      draw.random.times(0, 3, () => draw.random.int(0, 5)),
    ),
  splitSubtitleSegment: (draw) =>
    splitSubtitleSegment(draw.project, draw.clip(isSegment), draw.random.int(0, 5), '新的文字'),
  mergeSubtitleSegment: (draw) => mergeSubtitleSegment(draw.project, draw.clip(isSegment)),
  deleteSubtitleSegment: (draw) => deleteSubtitleSegment(draw.project, draw.clip(isSegment)),
  importScriptLines: (draw) => {
    const rows = slotsOf(draw.project).map(() => ({ lines: draw.random.times(0, 2, () => '第一句，第二句,第三句') }))
    return importScriptLines(draw.project, rows, draw.random.pick(['overwrite', 'append', 'append']))
  },
  importTtsLines: (draw) => {
    const rows = slotsOf(draw.project).map((slot) => ({
      storyboardClipId: slot.id,
      lines: draw.random.times(0, 2, () => ({ ...draw.speech(), text: '第一句，第二句' })),
    }))
    return importTtsLines(
      draw.project,
      rows,
      draw.random.pick(['overwrite', 'append', 'append']),
      draw.random.pick([undefined, 1, 2]),
    )
  },
  redubVoiceSlot: (draw) => {
    const place = draw.place((_, track) => !!track.voiceGroupId)
    const voiceGroupId = place?.track.voiceGroupId ?? ''
    return redubVoiceSlot(draw.project, {
      ...draw.speech(),
      voiceGroupId,
      storyboardClipId: draw.slot(),
      text: '重新配音',
    })
  },
  patchTtsMedia: (draw) =>
    patchTtsMedia(draw.project, [
      {
        clipId: draw.clip(isKind('voice')),
        mediaUrl: `https://media.example/${made}.mp3`,
        clientUuid: draw.random.pick([undefined, newId('uuid')]),
      },
    ]),
  setStoryboardTransition: (draw) =>
    setStoryboardTransition(
      draw.project,
      draw.slot(),
      draw.random.pick([undefined, { type: 'fade', durationSeconds: 9 }]),
    ),
  setStickerStyle: (draw) =>
    setStickerStyle(draw.project, draw.clip(isKind('sticker')), { positionX: draw.random.int(0, 99) }),
  applyTextStyle: (draw) =>
    applyTextStyle(draw.project, draw.clip(isKind('text')), { fontSize: draw.random.int(10, 90) }),
  arrangeProject: (draw) =>
    draw.random.chance(0.3) ? arrangeProject(draw.project, DEFAULT_ARRANGE_OPTIONS).project : draw.project,
  applyTextStyleToClips: (draw) =>
    applyTextStyleToClips(draw.project, draw.clips(isKind('text')), { positionX: draw.random.int(0, 100) }),
}

export interface RandomStep {
  name: string
  project: MixProject
}

/** One command, of the given ones or of all. */
export function randomStep(
  project: MixProject,
  random: Seeded,
  names: readonly string[] = Object.keys(RANDOM_COMMANDS),
): RandomStep {
  const name = random.pick(names)
  return { name, project: RANDOM_COMMANDS[name]?.(new Draw(project, random)) ?? project }
}
