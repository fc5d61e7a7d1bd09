import type {
  PreviewVariant,
  VariantAudioClip,
  VariantSegment,
  VariantTextClip,
} from '../../../../common/records/variant'
import { defaultTextStyle } from '../../../model/document/clip-defaults'

export const segment = (storyboardClipId: string, materialId: string, fields: Partial<VariantSegment> = {}) => ({
  ...{ storyboardClipId, materialId, url: `${materialId}.mp4`, durationSeconds: 2, sourceStart: 0, playbackSpeed: 1 },
  ...{ muted: false, volume: 100, timelineStart: 0, transitionSeconds: 0 },
  ...fields,
})

export const text = (words: string, timelineStart = 0, timelineDuration = 1): VariantTextClip => ({
  ...{ id: `${words}@${timelineStart}`, text: words, timelineStart, timelineDuration },
  ...{ style: defaultTextStyle(), box: { widthPercent: 80, heightPercent: 10 } },
})

export const voice = (materialId: string, startSeconds = 0, durationSeconds = 1, speed = 1): VariantAudioClip => ({
  ...{ materialId, url: `${materialId}.mp3`, startSeconds, durationSeconds, sourceStart: 0, speed, volume: 100 },
})

/** One of a batch, as it is generated. */
export const variant = (index: number, fields: Partial<PreviewVariant> = {}): PreviewVariant => ({
  ...{ id: `local-mix-${index}`, index, durationSeconds: 10, segments: [], textClips: [] },
  combination: { videoIndexes: [index], voiceIndexes: [], bgmIndex: 0 },
  ...fields,
})
