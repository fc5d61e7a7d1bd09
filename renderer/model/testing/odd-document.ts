// Stored documents as earlier versions, other programs and broken saves leave them.
import type { MixProject } from '../../../common/records/mix-project'
import { randomProject } from './random-project'
import { Seeded } from './seeded'

/** Plain JSON without promises about its types. */
// biome-ignore lint/suspicious/noExplicitAny: the point of these documents
type Loose = any

type Spoiler = (project: Loose, random: Seeded) => void

const tracksOf = (project: Loose, kind: string): Loose[] =>
  project.tracks.filter((track: Loose) => track?.kind === kind)
const anyClip = (project: Loose, random: Seeded): Loose => {
  const clips = project.tracks.flatMap((track: Loose) => (track?.kind === 'edit' ? [] : (track?.clips ?? [])))
  return clips.length > 0 ? random.pick(clips) : {}
}

const SPOILERS: Record<string, Spoiler> = {
  numbersAsText: (project, random) => {
    const clip = anyClip(project, random)
    clip.timelineStart = String(clip.timelineStart)
    clip.volume = '120'
  },
  nullFields: (project, random) => {
    Object.assign(anyClip(project, random), { mediaUrl: null, speed: null, textStyle: null, transition: null })
  },
  missingFields: (project, random) => {
    const clip = anyClip(project, random)
    for (const field of ['assetId', 'sourceStart', 'sourceDuration', 'sourceTotalDuration', 'color']) delete clip[field]
  },
  badLooks: (project, random) => {
    Object.assign(anyClip(project, random), {
      videoAdjust: { brightness: 500 },
      videoTransform: { scale: 'wide' },
      textStyle: { fontSize: -3, keywords: 'all', color: 7 },
    })
  },
  sharedClipIds: (project, random) => {
    const clip = anyClip(project, random)
    if (clip.kind !== 'edit') clip.id = anyClip(project, random).id
  },
  sharedTrackIds: (project) => {
    for (const track of project.tracks.slice(-3)) track.id = 'bgm-1'
  },
  missingTrackIds: (project) => {
    for (const track of tracksOf(project, 'text')) track.id = ''
  },
  notRecords: (project) => {
    project.tracks.splice(1, 0, null, 7, 'track')
    project.tracks.at(-1).clips = null
  },
  oddSettings: (project) => {
    Object.assign(project, {
      trackHeightMode: 'huge',
      mixSettings: 'voice',
      frameRate: { numerator: 0, denominator: 1 },
    })
  },
  shortDuration: (project) => {
    project.duration = 1
  },
  filledDropTargets: (project) => {
    const [dropTarget, video] = tracksOf(project, 'video').filter((track) => !track.compositeRole)
    if (video) [dropTarget.clips, video.clips] = [video.clips, []]
  },
  secondDropTargets: (project) => {
    const dropTarget = tracksOf(project, 'bgm').at(-1)
    project.tracks.push({ ...dropTarget, id: 'bgm-99' })
  },
  noCompositeHeader: (project) => {
    project.tracks = project.tracks.filter((track: Loose) => track?.compositeRole !== 'header')
  },
  oldCompositeTrack: (project) => {
    const clip = { id: 'old-composite', kind: 'composite', timelineStart: 0, timelineDuration: 90000 }
    project.tracks.push({ id: 'composite-old', kind: 'composite', name: '复合', clips: [clip] })
  },
  noTextGroups: (project) => {
    for (const track of tracksOf(project, 'text')) delete track.textGroupId
  },
  oldMusicNames: (project) => {
    for (const track of tracksOf(project, 'bgm')) track.name = '背景音乐 1'
  },
  noFixedTracks: (project) => {
    project.tracks = project.tracks.filter((track: Loose) => track?.kind !== 'edit' && !track?.acceptsDrop)
  },
  slotsWithGaps: (project) => {
    for (const track of project.tracks) {
      for (const clip of track?.clips ?? []) {
        if (clip.storyboardClipId || clip.kind === 'edit') clip.timelineStart = Number(clip.timelineStart) + 120000
      }
    }
  },
  voiceBelowTexts: (project) => {
    const lanes = project.tracks.filter((track: Loose) => track?.voiceLane)
    const others = project.tracks.filter((track: Loose) => !track?.voiceLane)
    others.splice(
      others.findIndex((track: Loose) => track?.kind === 'bgm'),
      0,
      ...lanes,
    )
    project.tracks = others
  },
  unknownKinds: (project) => {
    const clip = { id: 'future', kind: 'hologram', timelineStart: 0, timelineDuration: 90000 }
    project.tracks.push({ id: 'future-track', kind: 'hologram', name: '?', clips: [clip] })
  },
}

export interface OddDocument {
  /** The bare document or its envelope. */
  stored: unknown
  spoiledBy: string[]
  /** Clips that must come through, copies on the edit track left out. */
  clipCount: number
}

export function oddDocument(seed: number): OddDocument {
  const random = new Seeded(seed)
  const project: MixProject = JSON.parse(JSON.stringify(randomProject(seed)))
  const spoiledBy = random.times(1, 4, () => random.pick(Object.keys(SPOILERS)))
  for (const name of spoiledBy) SPOILERS[name]?.(project, random)
  const tracks: Loose[] = project.tracks.filter((track) => (track as Loose)?.kind !== 'edit')
  const clipCount = tracks.reduce((sum, track) => sum + (track?.clips?.length ?? 0), 0)
  const envelope = { schema: 'quorix.timeline', version: 1, savedAt: '2024-05-01T08:00:00.000Z', project }
  return { stored: random.chance(0.5) ? project : envelope, spoiledBy, clipCount }
}
