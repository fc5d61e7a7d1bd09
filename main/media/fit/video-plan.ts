/*
 * Turns a byte limit and a length into a bit rate, picture size and frame rate, and these into
 * FFmpeg filters and a progress label. The first plan comes from the probe; the second is cut down
 * from the first, without a new look at the limit. A size of 0 by 0 passes through the steps as
 * the sign that the source's size is unknown and stays.
 */
import { clamp } from '../../../common/numbers'
import type { MediaCodecs } from '../probe'
import { FIT_MEDIA } from './settings'

export type FitQuality = 'high' | 'balanced'

export interface VideoPlan {
  videoKbps: number
  /** 0 by 0 keeps the source's size. */
  width: number
  height: number
  fps: number
}

/** H.264 refuses odd sizes. */
export const evenDim = (value: number) => Math.max(2, Math.floor(Math.round(value) / 2) * 2)
const hasSize = ({ width, height }: { width: number; height: number }) => width >= 2 && height >= 2

/** Spends the limit over the length, and makes the picture smaller when its pixels would get too few bits. */
export function computeVideoPlan(probe: MediaCodecs, maxBytes: number, quality: FitQuality = 'balanced'): VideoPlan {
  const { budgetRatio, audioKbps, minVideoKbps, maxFps, maxLongEdge, minLongEdge } = FIT_MEDIA
  // 10,000,000 bytes over 60 seconds give 1226 kbps, which leaves 1130 for the picture once 96 are
  // taken off for sound.
  const totalKbps = Math.floor((maxBytes * 8 * budgetRatio) / probe.durationSec / 1000)
  // The floor can lift the plan above what the limit allows, so the finished file still has to be
  // measured.
  const videoKbps = Math.max(minVideoKbps, totalKbps - (probe.hasAudio ? audioKbps : 0))
  const fps = Math.min(probe.fps || maxFps, maxFps)
  if (!hasSize(probe)) return { videoKbps, width: 0, height: 0, fps }

  const { width, height } = probe
  const longEdge = Math.max(width, height)
  const bitsPerPixel = (videoKbps * 1000) / (width * height * fps)
  const wanted = quality === 'high' ? FIT_MEDIA.minBppHigh : FIT_MEDIA.minBppBalanced
  // The root turns a ratio of areas into one of sides. For 1920x1080 at 30 fps with 1130 kbps,
  // balanced, it is about 0.60, which gives 1156x650. Both bounds are at most 1, so a picture is
  // never enlarged.
  const factor = clamp(
    Math.sqrt(bitsPerPixel / wanted),
    Math.min(1, minLongEdge / longEdge),
    Math.min(1, maxLongEdge / longEdge),
  )
  return { videoKbps, width: evenDim(width * factor), height: evenDim(height * factor), fps }
}

export function shrinkVideoPlan(plan: VideoPlan): VideoPlan {
  // Without the check, evenDim would turn a 0 into 2 and ask for a tiny picture.
  const smaller = (side: number) => (hasSize(plan) ? evenDim(side * FIT_MEDIA.retryScaleFactor) : 0)
  return {
    ...plan,
    videoKbps: Math.max(100, Math.round(plan.videoKbps * FIT_MEDIA.retryKbpsFactor)),
    width: smaller(plan.width),
    height: smaller(plan.height),
  }
}

export function videoFilters({ width, height }: VideoPlan, probe: MediaCodecs): string {
  const resized = width > 0 && (width !== probe.width || height !== probe.height)
  const slowed = probe.fps <= 0 || probe.fps > FIT_MEDIA.maxFps + 0.01
  return [resized && `scale=${width}:${height}:flags=bicubic`, slowed && `fps=${FIT_MEDIA.maxFps}`]
    .filter(Boolean)
    .join(',')
}

export function videoPlanLabel(plan: VideoPlan): string {
  const size = hasSize(plan) ? `${Math.min(plan.width, plan.height)}P` : '原分辨率'
  return `压缩视频（${size} / ${(plan.videoKbps / 1000).toFixed(1)}Mbps）…`
}
