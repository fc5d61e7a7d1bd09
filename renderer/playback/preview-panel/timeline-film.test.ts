/*
 * Checks that a project gives the same film by two routes: through the timeline's snapshot, as the
 * preview plays it, and through a generated variant. The project leaves only one variant possible,
 * so the two films can be compared as wholes. Names are dropped and times rounded first, and the
 * texts are compared on their own at the end.
 */
import { expect, test } from 'vitest'
import type { MixClip } from '../../../common/records/mix-project'
import type { Span } from '../../../common/span'
import { secondsToTicks } from '../../model/document/time'
import { testClip, testProject } from '../../model/testing/small-project'
import { compositeLaneTrack } from '../../model/tracks/composite-group'
import { makeTrack } from '../../model/tracks/make-track'
import { makeVoiceLane } from '../../model/tracks/voice-groups'
import { generatePreviewVariants } from '../../model/variants/generate'
import { previewTransitions } from '../../pages/mix-edit/session/preview-transitions'
import { playbackSnapshotOf } from '../../timeline/playback-snapshot-of'
import type { Film } from '../engine/film'
import { layoutTimelineText } from '../overlays/timeline-texts'
import { filmOfVariant } from '../variant-player/variant-film'
import { filmOfTimeline } from './timeline-film'

const SLOTS = [2, 1.5, 3]
/**
 * Running sums of the lengths above: 0, 2 and 2 + 1.5. They must change together, as must the 6.5
 * seconds of music that fill all three slots.
 */
const starts = [0, 2, 3.5]
const at = (slot: number, fields: Partial<MixClip> = {}) => ({
  ...{ storyboardClipId: `s${slot}`, mediaUrl: `https://media.example/${slot}.mp4` },
  ...fields,
})
/**
 * Makes one clip for each slot, with ids such as a0 to a2; the callback lets single slots differ.
 */
const inSlots = (id: string, kind: MixClip['kind'], fields: (slot: number) => Partial<MixClip> = () => ({})) =>
  SLOTS.map((length, slot) => testClip(`${id}${slot}`, kind, starts[slot] ?? 0, length, at(slot, fields(slot))))

/** One video and one voice for each slot: a single film can come of it. */
function project() {
  // Each slot starts in its source at as many seconds as its number, so a start taken from the
  // wrong slot would show. Slot 1 runs at double speed and uses 3 seconds of source for its 1.5;
  // slot 2 is enlarged, moved and turned.
  const videos = inSlots('a', 'video', (slot) => ({
    sourceStart: secondsToTicks(slot),
    ...{ volume: 40, sourceTotalDuration: secondsToTicks(20) },
    ...(slot === 1 && { speed: 2, sourceDuration: secondsToTicks(3) }),
    ...(slot === 2 && { videoTransform: { scale: 150, x: 10, y: 0, opacity: 100, rotation: 5 } }),
  }))
  const made = testProject(
    SLOTS,
    makeTrack('videos', 'video', '', 42, videos),
    makeVoiceLane('subtitle', 'texts', 'g', '', 24, inSlots('t', 'text')),
    makeVoiceLane('audio', 'voices', 'g', '', 34, inSlots('v', 'voice')),
    makeTrack('music', 'bgm', '', 36, [testClip('m', 'audio', 0, 6.5, { mediaUrl: 'https://media.example/m.mp3' })]),
  )
  // Lies from 1 to 3 seconds, across the cut at 2, so it belongs to no single slot.
  const overlay = testClip('p', 'video', 1, 2, { mediaUrl: 'https://media.example/p.mp4', volume: 30 })
  // Added afterwards because the lane is derived from the finished project.
  made.tracks.push({ ...compositeLaneTrack(made, 'video'), clips: [overlay] })
  const [, second] = made.tracks.find((track) => track.kind === 'storyboard')?.clips ?? []
  // Only one storyboard clip gets a transition, so the film has a plain cut as well.
  if (second) second.transition = { type: 'wipeleft', durationSeconds: 0.5 }
  return made
}

/**
 * Hundredths of a second, so that a rounding error on either route, such as 3.4999999 against 3.5,
 * does not count as a difference.
 */
const rounded = (seconds: number) => Math.round(seconds * 100) / 100
const spanOf = ({ timelineStart, timelineDuration }: Span) => [timelineStart, timelineDuration].map(rounded)

/** What is seen and heard, apart from the names that either side gives it. */
const contentOf = ({ duration, segments, pictures, sounds }: Film) => ({
  duration: rounded(duration),
  segments: segments.map(({ id, name, cover, timelineStart, timelineDuration, ...segment }) => ({
    span: spanOf({ timelineStart, timelineDuration }),
    ...segment,
  })),
  pictures: pictures.map(({ file, muted, volume, ...clip }) => [file, muted, volume, ...spanOf(clip)]),
  sounds: sounds.map(({ kind, file, sourceStart, volume, speed, ...clip }) => ({
    ...{ kind, file, volume, speed, sourceStart: rounded(sourceStart) },
    span: spanOf(clip),
  })),
})

test('the preview plays the timeline as the only film that can come of it', () => {
  const made = project()
  const [variant, ...others] = generatePreviewVariants(made)
  if (!variant) throw new Error('No film')
  // A second variant would make the choice of the first arbitrary and the comparison below
  // meaningless.
  expect(others).toEqual([])
  const snapshot = playbackSnapshotOf(made)
  const film = filmOfTimeline({
    timelineDuration: snapshot.duration,
    timelineFrameRate: snapshot.frameRate,
    timelineVideoClips: snapshot.videoClips,
    playbackVideoClipIds: snapshot.playbackVideoClipIds,
    timelineCompositeVideoClips: snapshot.compositeVideoClips,
    timelineTransitions: previewTransitions(made),
    ...{ bgmClips: snapshot.bgmClips, activeBgmTrackId: snapshot.activeBgmTrackId },
    timelineVoiceClips: snapshot.voiceClips,
  })
  // toEqual takes a field that is undefined and one that is absent as the same, so the routes may
  // differ in that.
  expect(contentOf(film)).toEqual(contentOf(filmOfVariant(variant)))

  const texts = snapshot.textClips.map((clip) => layoutTimelineText(clip, undefined, []))
  // The two sides name their texts differently, so ids are left out.
  const wanted = variant.textClips.map(({ id, ...text }) => text)
  // The preview's texts may carry further fields, but their number and order must match.
  expect(texts).toMatchObject(wanted)
})
