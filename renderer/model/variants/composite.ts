// The composite group lies over every variant at the times it has on the timeline.
import type { MixClip, MixProject, MixTrack, VideoTransform } from '../../../common/records/mix-project'
import type {
  KeywordPaint,
  VariantStickerClip,
  VariantTextClip,
  VariantVideoClip,
} from '../../../common/records/variant'
import { normalizeCompositeVideoTransform } from '../../../common/video-look'
import { clipEnd } from '../document/lookup'
import { ticksToSeconds } from '../document/time'
import { isCompositeStickerTrack, isCompositeTextTrack, isCompositeVideoTrack } from '../document/track-rules'
import { layoutOnVideo, placeOnVideo } from './composite-text'
import { stickerLook } from './place-clips'
import { isWrittenText } from './shown-texts'

/**
 * Ready for output, with times in seconds. The same lists go into each variant of a batch, so they
 * must not be changed afterwards.
 */
export interface CompositeClips {
  videos: VariantVideoClip[]
  texts: VariantTextClip[]
  stickers: VariantStickerClip[]
}

/**
 * Hidden tracks end here. The track comes along because its `muted` and `textHidden` flags are
 * only judged later.
 */
const clipsOn = (project: MixProject, isLane: (track: MixTrack) => boolean) =>
  project.tracks
    .filter((track) => isLane(track) && track.visible)
    .flatMap((track) => track.clips.map((clip) => ({ clip, track })))

const timesOf = (clip: MixClip) => ({
  timelineStart: ticksToSeconds(clip.timelineStart),
  timelineDuration: ticksToSeconds(clip.timelineDuration),
})

/**
 * Either the track or the clip can mute the sound. Optional fields are left out when unset, and a
 * missing volume counts as 100.
 */
const videoClip = (clip: MixClip, track: MixTrack): VariantVideoClip => ({
  id: clip.id,
  materialId: clip.assetId,
  url: clip.mediaUrl ?? '',
  name: clip.name,
  ...(clip.thumbnailUrl && { previewUrl: clip.thumbnailUrl }),
  ...timesOf(clip),
  sourceStart: ticksToSeconds(clip.sourceStart),
  sourceDuration: ticksToSeconds(clip.sourceDuration),
  ...(clip.speed !== undefined && { speed: clip.speed }),
  muted: track.muted || !!clip.audioMuted,
  volume: clip.volume ?? 100,
  ...(clip.videoAdjust && { videoAdjust: clip.videoAdjust }),
  ...(clip.videoTransform && { videoTransform: clip.videoTransform }),
})

/**
 * Id and times come after the spread, so they win over whatever the layout returns. The clip's
 * name is the text that is shown.
 */
const placedText = (clip: MixClip, video: VideoTransform, paint: KeywordPaint | undefined): VariantTextClip => ({
  ...layoutOnVideo(clip.name, clip.textStyle, video, paint),
  id: `composite-text-${clip.id}`,
  ...timesOf(clip),
  noDubbing: true,
})

function placedSticker(clip: MixClip, video: VideoTransform): VariantStickerClip {
  const { style, ...look } = stickerLook(clip)
  // The size follows the video: a sticker 40 percent wide over a video at scale 50 becomes 20
  // percent wide. Position, rotation and opacity come from placeOnVideo.
  const widthPercent = (style.widthPercent * video.scale) / 100
  return {
    id: `composite-sticker-${clip.id}`,
    ...look,
    ...timesOf(clip),
    style: { ...placeOnVideo(style, video), widthPercent },
  }
}

export function compositeClipsOf(project: MixProject, paint: KeywordPaint | undefined): CompositeClips {
  const videos = clipsOn(project, isCompositeVideoTrack).filter(({ clip }) => clip.kind === 'video' && clip.mediaUrl)
  // The first video in track order that covers the tick counts. Ends are exclusive: where one
  // video ends and the next begins at tick 100, tick 100 belongs to the next. With no video below,
  // the normalizer gets undefined.
  const transformAt = (tick: number) => {
    const below = videos.find(({ clip }) => clip.timelineStart <= tick && tick < clipEnd(clip))
    return normalizeCompositeVideoTransform(below?.clip.videoTransform)
  }
  // Texts and stickers take the transform at their start and keep it to their end, even when
  // another video begins below them meanwhile.
  return {
    videos: videos.map(({ clip, track }) => videoClip(clip, track)),
    texts: clipsOn(project, isCompositeTextTrack).flatMap(({ clip, track }) =>
      isWrittenText(clip) && !track.textHidden ? placedText(clip, transformAt(clip.timelineStart), paint) : [],
    ),
    stickers: clipsOn(project, isCompositeStickerTrack).flatMap(({ clip }) =>
      clip.kind === 'sticker' && (clip.mediaUrl || clip.thumbnailUrl)
        ? placedSticker(clip, transformAt(clip.timelineStart))
        : [],
    ),
  }
}
