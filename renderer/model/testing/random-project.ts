// Timelines as users leave them: every kind of track and clip, in order at rest. For tests that run over many of them.
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { VIDEO_TRANSFORM_DEFAULT } from '../../../common/video-look'
import {
  defaultStickerStyle,
  defaultTextStyle,
  MUSIC_CLIP_COLOR,
  STICKER_CLIP_COLOR,
  SUBTITLE_CLIP_COLOR,
  TEXT_CLIP_COLOR,
  VIDEO_CLIP_COLOR,
  VOICE_CLIP_COLOR,
} from '../document/clip-defaults'
import { clipEnd, slotsOf, storyboardTrackOf } from '../document/lookup'
import { makeClip } from '../document/make-clip'
import { contentEndTicks } from '../document/timeline-layout'
import { applyTrackHeightMode, TRACK_HEIGHT_MODES } from '../document/track-height'
import { isFreeTextTrack, isStickerTrack } from '../document/track-rules'
import { createEmptyProject } from '../new-project/remix-project'
import { relaySlotCandidates } from '../slots/packing'
import { makeSlot } from '../slots/placement'
import { makeTrack } from '../tracks/make-track'
import { ensureStickerTracks, newStickerTrack } from '../tracks/sticker-tracks'
import { shareLength } from '../tracks/subtitle-fit'
import { newFreeTextTrack, regroupTextTracks } from '../tracks/text-groups'
import { normalizeTrackLayout } from '../tracks/track-layout'
import { DEFAULT_VOICE_GROUP_ID, makeVoiceLane } from '../tracks/voice-groups'
import { Seeded } from './seeded'

/**
 * Both ends of each range can be drawn. Keep the minimum of slots at 1 or more, since
 * #fillEditTrack picks a slot and uses it without a check.
 */
export interface ProjectSize {
  slots: readonly [min: number, max: number]
  videoTracks: readonly [min: number, max: number]
  voiceGroups: readonly [min: number, max: number]
}
const SMALL: ProjectSize = { slots: [1, 6], videoTracks: [0, 4], voiceGroups: [0, 3] }
/**
 * Undefined leaves the field off the clip and counts as 1 when the source length is worked out.
 */
const SPEEDS = [undefined, 1, 1, 0.5, 0.75, 1.3, 2]

/**
 * Holds the state of one build: a single stream of random numbers and a clip counter. Each draw
 * moves the stream on, so adding, dropping or reordering a draw can change everything that the
 * same seed gives after it.
 */
class ProjectMaker {
  /**
   * Runs on over all tracks, so no two clips made by #clip share an id within a project.
   */
  #clips = 0
  readonly #random: Seeded
  readonly #size: ProjectSize

  constructor(random: Seeded, size: ProjectSize) {
    this.#random = random
    this.#size = size
  }

  /**
   * Slots come first, because video and voice clips take their start and binding from them.
   * Overlays and music follow, then the steps that bring the whole track list into shape, and last
   * what depends on the finished timeline.
   */
  make(): MixProject {
    const random = this.#random
    const project = createEmptyProject()
    const storyboard = storyboardTrackOf(project)
    // Slots lie end to end: lengths of 100000 and 200000 give starts of 0 and 100000, and a third
    // slot would start at 300000.
    let start = 0
    storyboard?.clips.push(
      ...random.times(...this.#size.slots, (index) => {
        const slot = makeSlot(`shot-${index}`, `分镜 ${index + 1}`, start, random.int(60000, 720000))
        // For index 0 the check stops before the draw, so the first slot neither gets a fade nor
        // uses up a random number.
        if (index > 0 && random.chance(0.3)) slot.transition = { type: 'fade', durationSeconds: 0.5 }
        start = clipEnd(slot)
        return slot
      }),
    )
    this.#insertAfter(
      project,
      0,
      random.times(...this.#size.videoTracks, (index) => this.#videoTrack(project, index)),
    )
    // #videoTrack starts all candidates of a slot at the slot's own start, so each pair of video
    // track and slot has to go through the packing code.
    for (const track of project.tracks.filter((candidate) => candidate.kind === 'video')) {
      for (const slot of slotsOf(project)) relaySlotCandidates(project, track, slot.id)
    }
    const voices = random.times(...this.#size.voiceGroups, (index) => this.#voiceGroup(project, index)).flat()
    this.#insertAfter(
      project,
      project.tracks.findIndex((track) => track.kind === 'storyboard'),
      voices,
    )
    this.#addOverlays(project)
    this.#addMusic(project)

    // The result of regroupTextTracks is the project from here on; the calls below are made for
    // their effect on it.
    const shaped = regroupTextTracks(project)
    ensureStickerTracks(shaped)
    normalizeTrackLayout(shaped)
    if (random.chance(0.4)) applyTrackHeightMode(shaped, random.pick(TRACK_HEIGHT_MODES))
    if (random.chance(0.3)) shaped.mixSettings = { compositionMode: 'visual', voiceRule: 'ordered' }
    if (random.chance(0.3)) shaped.subtitleSettings = { mode: 'keyword', keywordStyle: { color: '#ff0000' } }
    // Measured once the tracks are filled and laid out, but before the edit track gets its copies,
    // so these do not enter into the duration.
    shaped.duration = contentEndTicks(shaped)
    if (random.chance(0.4)) this.#fillEditTrack(shaped)
    return shaped
  }

  /**
   * An index of -1, which a search gives when nothing matches, puts the tracks at the very front.
   */
  #insertAfter(project: MixProject, index: number, tracks: readonly MixTrack[]): void {
    project.tracks.splice(index + 1, 0, ...tracks)
  }

  #clip(kind: MixClip['kind'], start: number, length: number, color: string, fields: Partial<MixClip> = {}): MixClip {
    // The counter goes up between id and name, so the first clip has the id "clip-0" and the name
    // "素材 1".
    const id = `clip-${this.#clips++}`
    const own = { id, assetId: `asset-${id}`, name: `素材 ${this.#clips}`, color }
    return makeClip(kind, start, length, { ...own, ...fields })
  }

  #videoTrack(project: MixProject, index: number): MixTrack {
    const random = this.#random
    const clips = slotsOf(project).flatMap((slot) =>
      random.times(0, 3, (order) => {
        const speed = random.pick(SPEEDS)
        const longest = random.int(30000, 900000)
        // Source length is timeline length times speed: 60000 ticks at speed 2 take 120000 ticks
        // of the source, at 0.5 only 30000.
        const source = Math.round(longest * (speed ?? 1))
        const sourceStart = random.chance(0.4) ? random.int(0, 240000) : 0
        // The total covers at least the used part: a start of 1000 and a source of 120000 give
        // 121000 or more. A trimmed length stays between 30000 and the full length. `importOrder`
        // is read before #clip raises the counter, so it equals the number in the clip's id.
        return this.#clip('video', slot.timelineStart, longest, VIDEO_CLIP_COLOR, {
          storyboardClipId: slot.id,
          storyboardOrder: order,
          importOrder: this.#clips,
          mediaUrl: `https://media.example/${random.int(1, 9)}.mp4`,
          sourceStart,
          sourceDuration: source,
          sourceTotalDuration: sourceStart + source + random.int(0, 240000),
          ...(speed !== undefined && { speed }),
          ...(random.chance(0.2) && { trimmedDuration: random.int(30000, longest) }),
          ...(random.chance(0.2) && { videoTransform: { ...VIDEO_TRANSFORM_DEFAULT, scale: 120 } }),
          ...(random.chance(0.1) && { disabled: true }),
        })
      }),
    )
    const track = makeTrack(`video-${index}`, 'video', '视频', 42, clips)
    return index === 0 && random.chance(0.3) ? { ...track, name: '原视频', preserveName: true } : track
  }

  /** Voice in one or two pieces for most slots, its subtitles in up to three parts. */
  #voiceGroup(project: MixProject, index: number): MixTrack[] {
    const random = this.#random
    // Only index 0 can take the default id; other groups carry their index, which keeps the ids of
    // their lanes apart.
    const groupId = index === 0 && random.chance(0.3) ? DEFAULT_VOICE_GROUP_ID : `voice-tts-${index}`
    const voices: MixClip[] = []
    const subtitles: MixClip[] = []
    for (const slot of slotsOf(project)) {
      if (random.chance(0.2)) continue
      // The draw needs a slot of at least 30000 ticks, which the minimum of 60000 in `make`
      // provides. Speech thus never outlasts its slot.
      const spoken = random.chance(0.5) ? slot.timelineDuration : random.int(30000, slot.timelineDuration)
      const speed = random.pick([1, 1.3, 1.3])
      const bound = { storyboardClipId: slot.id }
      let start = slot.timelineStart
      for (const length of shareLength(
        spoken,
        random.times(1, 2, () => random.int(1, 5)),
      )) {
        const source = Math.round(length * speed)
        // How far the piece lies into the slot, in source time: a second piece that starts 40000
        // ticks in at speed 1.3 reads from 52000.
        const offset = Math.round((start - slot.timelineStart) * speed)
        const sources = { sourceStart: offset, sourceDuration: source, sourceTotalDuration: offset + source }
        const mediaUrl = `https://media.example/voice-${groupId}-${slot.id}.mp3`
        voices.push(this.#clip('voice', start, length, VOICE_CLIP_COLOR, { ...bound, ...sources, speed, mediaUrl }))
        start += length
      }
      // Subtitles start over at the slot's start and share out the same spoken length, but with
      // weights of their own, so their cuts need not meet those of the voice.
      start = slot.timelineStart
      for (const length of shareLength(
        spoken,
        random.times(1, 3, () => random.int(1, 9)),
      )) {
        const textStyle = random.chance(0.8) ? { textStyle: defaultTextStyle() } : {}
        subtitles.push(this.#clip('text', start, length, SUBTITLE_CLIP_COLOR, { ...bound, ...textStyle }))
        start += length
      }
    }
    return [
      makeVoiceLane('subtitle', `${groupId}-subtitle`, groupId, `口播字幕 ${index + 1}`, 24, subtitles),
      makeVoiceLane('audio', `${groupId}-audio`, groupId, `口播配音 ${index + 1}`, 34, voices),
    ]
  }

  /** Clips with gaps between them. */
  #line(max: number, kind: MixClip['kind'], color: string, fields: () => Partial<MixClip> = () => ({})): MixClip[] {
    let start = 0
    return this.#random.times(0, max, () => {
      // The gap is drawn before every clip, the first included, and may be 0: clips can touch but
      // do not overlap.
      start += this.#random.int(0, 300000)
      const clip = this.#clip(kind, start, this.#random.int(30000, 600000), color, fields())
      start = clipEnd(clip)
      return clip
    })
  }

  #addOverlays(project: MixProject): void {
    const random = this.#random
    const ids = new Set(project.tracks.map((track) => track.id))
    const text = () => ({ textStyle: defaultTextStyle(50) })
    const sticker = () => ({ stickerStyle: defaultStickerStyle() })
    // Group ids alternate between "text-group-2" and "text-group-3", so with three or four tracks
    // at least one group has two.
    const texts = random.times(0, 4, (index) => ({
      ...newFreeTextTrack(project, ids, `text-group-${2 + (index % 2)}`),
      clips: this.#line(3, 'text', TEXT_CLIP_COLOR, text),
    }))
    this.#insertAfter(project, project.tracks.findLastIndex(isFreeTextTrack), texts)
    const stickers = random.times(0, 3, () => ({
      ...newStickerTrack(project, ids),
      clips: this.#line(3, 'sticker', STICKER_CLIP_COLOR, sticker),
    }))
    this.#insertAfter(project, project.tracks.findLastIndex(isStickerTrack), stickers)
    // Assigning replaces whatever clips such a track held before.
    for (const track of project.tracks) {
      if (track.compositeRole === 'video') track.clips = this.#line(2, 'video', VIDEO_CLIP_COLOR)
      if (track.compositeRole === 'text') track.clips = this.#line(2, 'text', TEXT_CLIP_COLOR, text)
      if (track.compositeRole === 'sticker') track.clips = this.#line(2, 'sticker', STICKER_CLIP_COLOR, sticker)
    }
  }

  #addMusic(project: MixProject): void {
    const music = this.#random.times(0, 3, (index) => {
      const clips = this.#line(3, 'audio', MUSIC_CLIP_COLOR, () => ({
        volume: 50,
        mediaUrl: 'https://media.example/music.mp3',
      }))
      return makeTrack(`bgm-${index + 2}`, 'bgm', '音频', 36, clips)
    })
    // Goes in before the last track, which therefore stays last.
    project.tracks.splice(-1, 0, ...music)
  }

  /** Copies of what one track holds for one slot. */
  #fillEditTrack(project: MixProject): void {
    const lanes = project.tracks.filter((track) => track.kind === 'video' || track.kind === 'voice')
    // `pick` gives undefined for an empty list, so the length is checked first.
    const track = lanes.length > 0 ? this.#random.pick(lanes) : undefined
    const slot = this.#random.pick(slotsOf(project))
    const editTrack = project.tracks.find((candidate) => candidate.kind === 'edit')
    if (!track || !editTrack) return
    // Only clips bound to the drawn slot count, and those of zero length are left out. With no
    // match the edit track ends up empty.
    const shown = track.clips.filter((clip) => clip.storyboardClipId === slot.id && clip.timelineDuration > 0)
    // Copies get ids of their own, such as "shot-0-edit-clip-3", and point back to clip, track and
    // start. Source and root are the same clip here, as each copy is taken directly from it.
    editTrack.clips = shown.map((clip) => ({
      ...clip,
      id: `${slot.id}-edit-${clip.id}`,
      editSourceClipId: clip.id,
      editSourceRootClipId: clip.id,
      editSourceTrackId: track.id,
      editSourceTimelineStart: clip.timelineStart,
    }))
  }
}

/**
 * Each call starts a fresh random stream and counter, so earlier calls have no influence. Ranges
 * left out of `size` come from SMALL.
 */
export const randomProject = (seed: number, size: Partial<ProjectSize> = {}): MixProject =>
  new ProjectMaker(new Seeded(seed), { ...SMALL, ...size }).make()
