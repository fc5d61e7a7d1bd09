// The one-click tidy-up.

import type { MixProject } from '../../../common/records/mix-project'
import { cloneProject } from '../document/clone'
import { shareUnchanged } from '../document/share-unchanged'
import { isSubtitleLane } from '../document/track-rules'
import { fitSubtitlesToVoice } from '../tracks/subtitle-fit'
import { dropEmptyTracks, packSlotVideoTracks } from './empty-tracks'
import { clampTextsIntoFrame } from './frame-bounds'
import { removePlaceholderTextClips } from './placeholder-texts'
import { alignSlotsToVoice, alignVoiceToSlotStarts } from './voice-alignment'

/**
 * Each option switches one repair, but any of them also lets the subtitles be fitted to the voice.
 */
export interface ArrangeOptions {
  removeEmptyTracks: boolean
  removePlaceholderTexts: boolean
  alignStoryboardsToVoice: boolean
  clampOutOfBoundsTexts: boolean
  alignVoiceToStoryboard: boolean
}

export const DEFAULT_ARRANGE_OPTIONS: Readonly<ArrangeOptions> = {
  removeEmptyTracks: true,
  removePlaceholderTexts: true,
  alignStoryboardsToVoice: true,
  clampOutOfBoundsTexts: true,
  alignVoiceToStoryboard: true,
}

/** What was repaired. */
export interface ArrangeCounts {
  /**
   * Counts tracks, not groups: an empty voice group with two lanes gives 2.
   */
  emptyTracks: number
  placeholderTexts: number
  storyboardAlignments: number
  outOfBoundsTexts: number
  /**
   * Moved voices, plus one if fitting changed any subtitle's time.
   */
  voiceAlignments: number
  /**
   * Counts a slot's clips on one track as one move, however many they are.
   */
  videoTrackAlignments: number
}

export const EMPTY_ARRANGE_COUNTS: Readonly<ArrangeCounts> = {
  emptyTracks: 0,
  placeholderTexts: 0,
  storyboardAlignments: 0,
  outOfBoundsTexts: 0,
  voiceAlignments: 0,
  videoTrackAlignments: 0,
}

export const totalArrangeCount = (counts: ArrangeCounts): number =>
  Object.values(counts).reduce((sum: number, count: number) => sum + count, 0)

/**
 * Start and duration of each subtitle in turn. Two such lists compare by index, so lanes and clips
 * must keep their order in between.
 */
const subtitleTimes = (project: MixProject): number[] =>
  project.tracks
    .filter(isSubtitleLane)
    .flatMap((track) => track.clips.flatMap((clip) => [clip.timelineStart, clip.timelineDuration]))

/** The tidied project with what was repaired; the very same one when there was nothing to do. */
export function arrangeProject(
  project: MixProject,
  options: ArrangeOptions,
): { project: MixProject; counts: ArrangeCounts } {
  const counts: ArrangeCounts = { ...EMPTY_ARRANGE_COUNTS }
  if (!Object.values(options).includes(true)) return { project, counts }
  const draft = cloneProject(project)
  // Comes before the empty tracks, so a track that loses its last clip here can go in the same
  // run.
  if (options.removePlaceholderTexts) counts.placeholderTexts = removePlaceholderTextClips(draft)
  if (options.removeEmptyTracks) {
    // Packing may empty a track, which the next step then drops.
    counts.videoTrackAlignments = packSlotVideoTracks(draft)
    counts.emptyTracks = dropEmptyTracks(draft)
  }
  if (options.alignVoiceToStoryboard) counts.voiceAlignments = alignVoiceToSlotStarts(draft)
  if (options.alignStoryboardsToVoice) counts.storyboardAlignments = alignSlotsToVoice(draft)
  if (options.clampOutOfBoundsTexts) counts.outOfBoundsTexts = clampTextsIntoFrame(draft)
  // Taken after the other repairs, so that only what the fitting itself changes is counted.
  const timesBefore = subtitleTimes(draft)
  fitSubtitlesToVoice(draft)
  if (subtitleTimes(draft).some((time, index) => time !== timesBefore[index])) counts.voiceAlignments++
  // The counts decide whether the draft is used at all: a step that changes it but reports 0 loses
  // its change when nothing else was repaired.
  return { project: totalArrangeCount(counts) > 0 ? shareUnchanged(project, draft) : project, counts }
}
