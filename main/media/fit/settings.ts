import { MIN_VIDEO_KBPS } from '../h264-encoders'

export const FIT_MEDIA = {
  /** Share of the limit that a planned bit rate may use; containers need the rest. */
  budgetRatio: 0.92,
  audioBudgetRatio: 0.9,
  audioKbps: 96,
  minVideoKbps: MIN_VIDEO_KBPS,
  maxLongEdge: 1920,
  minLongEdge: 480,
  maxFps: 30,
  /** Fewest bits for each pixel before the picture is made smaller instead. */
  minBppBalanced: 0.05,
  minBppHigh: 0.035,
  imageMaxEdge: 4096,
  imageQualities: [90, 80, 70],
  imageDownscaleEdges: [2048, 1280],
  imageDownscaleQuality: 80,
  audioSampleRate: 44100,
  retryKbpsFactor: 0.75,
  retryScaleFactor: 0.85,
  minAudioKbps: 48,
  maxAudioKbps: 192,
}

export const FF_BASE = ['-y', '-hide_banner', '-v', 'error']
