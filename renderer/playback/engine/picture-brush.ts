// Draws the picture of one clip into a frame as the film has it: fitted on black, then zoomed, moved, turned and coloured.
import type { FrameSize } from '../../../common/export-settings'
import { isNeutralVideoAdjust, normalizeVideoTransform, videoAdjustPreviewCss } from '../../../common/video-look'
import type { FilmPicture } from './film'

export type Brush = CanvasRenderingContext2D

export interface Layer {
  video: HTMLVideoElement
  clip: Pick<FilmPicture, 'videoAdjust' | 'videoTransform'>
}

const BLACK = '#000'

interface Placement extends FrameSize {
  centreX: number
  centreY: number
  radians: number
  opacity: number
}

function place({ video, clip }: Layer, frame: FrameSize): Placement {
  const { scale, x, y, rotation, opacity } = normalizeVideoTransform(clip.videoTransform)
  const factor = (Math.min(frame.width / video.videoWidth, frame.height / video.videoHeight) * scale) / 100
  return {
    width: video.videoWidth * factor,
    height: video.videoHeight * factor,
    centreX: frame.width * (0.5 + x / 100),
    centreY: frame.height * (0.5 + y / 100),
    radians: (rotation * Math.PI) / 180,
    opacity: opacity / 100,
  }
}

/** Whether it can be drawn see-through in one go: nothing lies over it, and it is not turned. */
export const isPlain = ({ clip }: Layer): boolean => {
  const { rotation, opacity } = normalizeVideoTransform(clip.videoTransform)
  return rotation === 0 && opacity === 100 && isNeutralVideoAdjust(clip.videoAdjust)
}

/** The whole frame, its black included. Less than fully there, only plain layers come out right. */
export function drawFrame(brush: Brush, layer: Layer, frame: FrameSize, share = 1): void {
  const { width, height, centreX, centreY, radians, opacity } = place(layer, frame)
  const { filter, overlays } = layer.clip.videoAdjust
    ? videoAdjustPreviewCss(layer.clip.videoAdjust)
    : { filter: '', overlays: [] }
  const [left, top] = [centreX - width / 2, centreY - height / 2]
  brush.save()
  brush.beginPath()
  brush.rect(0, 0, frame.width, frame.height)
  brush.clip()
  brush.globalAlpha = share
  brush.fillStyle = BLACK
  const isCovered =
    !radians && left <= 0.5 && top <= 0.5 && left + width >= frame.width - 0.5 && top + height >= frame.height - 0.5
  if (!isCovered && share === 1) brush.fillRect(0, 0, frame.width, frame.height)
  else if (!isCovered) {
    brush.beginPath()
    brush.rect(0, 0, frame.width, frame.height)
    brush.rect(left, top, width, height)
    brush.fill('evenodd')
  }
  brush.translate(centreX, centreY)
  if (radians) brush.rotate(radians)
  if (filter) brush.filter = filter
  brush.drawImage(layer.video, -width / 2, -height / 2, width, height)
  if (filter) brush.filter = 'none'
  const cover = (color: string, alpha: number, operation: GlobalCompositeOperation) => {
    brush.globalCompositeOperation = operation
    brush.globalAlpha = alpha
    brush.fillStyle = color
    brush.fillRect(-width / 2, -height / 2, width, height)
  }
  for (const { color, alpha, composite } of overlays) cover(color, alpha, composite)
  // What shines through a clip is black.
  if (opacity < 1) cover(BLACK, 1 - opacity, 'source-over')
  brush.restore()
}
