// Paints the main picture of a film, two at a time while a transition mixes them.
import type { FrameSize } from '../../../common/export-settings'
import { type Brush, drawFrame, isPlain, type Layer } from './picture-brush'
import { type TransitionFrame, transitionFrame } from './transition-frame'

export interface Mixing {
  incoming: Layer
  type: string | undefined
  progress: number
}

/** Larger than any film, a picture would only cost time. */
const LARGEST_HEIGHT = 1920
const GRAIN_TILE = 128
const GRAIN_LEVELS = 16

function brushOf(canvas: HTMLCanvasElement, settings?: CanvasRenderingContext2DSettings): Brush {
  const brush = canvas.getContext('2d', settings)
  if (!brush) throw new Error('The page can not draw pictures')
  return brush
}

let grainTiles: HTMLCanvasElement[] | undefined

/** Tiles in which more and more grains are set, each one where it was before. */
function grainTile(share: number): HTMLCanvasElement | undefined {
  grainTiles ??= (() => {
    const order = Float32Array.from({ length: GRAIN_TILE ** 2 }, () => Math.random())
    return Array.from({ length: GRAIN_LEVELS + 1 }, (_, level) => {
      const tile = document.createElement('canvas')
      tile.width = GRAIN_TILE
      tile.height = GRAIN_TILE
      const pixels = new ImageData(GRAIN_TILE, GRAIN_TILE)
      for (const [grain, rank] of order.entries()) if (rank < level / GRAIN_LEVELS) pixels.data[grain * 4 + 3] = 255
      brushOf(tile).putImageData(pixels, 0, 0)
      return tile
    })
  })()
  return grainTiles[Math.round(share * GRAIN_LEVELS)]
}

export class FramePainter {
  readonly #brush: Brush
  #spare: Brush | undefined

  constructor(readonly canvas: HTMLCanvasElement) {
    this.#brush = brushOf(canvas, { alpha: false })
  }

  /** In pixels of the screen. Answers whether the canvas is now empty. */
  resize({ width, height }: FrameSize): boolean {
    const factor = Math.min(1, LARGEST_HEIGHT / Math.max(1, height))
    const [across, down] = [width, height].map((length) => Math.max(1, Math.round(length * factor))) as [number, number]
    if (this.canvas.width === across && this.canvas.height === down) return false
    this.canvas.width = across
    this.canvas.height = down
    return true
  }

  clear(): void {
    this.#brush.fillStyle = '#000'
    this.#brush.fillRect(0, 0, this.canvas.width, this.canvas.height)
  }

  paint(layer: Layer, mixing?: Mixing): void {
    const frame = mixing && transitionFrame(mixing.type, mixing.progress)
    if (!frame) drawFrame(this.#brush, layer, this.canvas)
    else this.#mix(frame, layer, mixing.incoming)
  }

  #mix(frame: TransitionFrame, outgoing: Layer, incoming: Layer): void {
    const brush = this.#brush
    const { width, height } = this.canvas
    if (frame.kind === 'slide') {
      for (const [layer, by] of [
        [outgoing, -frame.by],
        [incoming, 1 - frame.by],
      ] as const) {
        brush.save()
        brush.translate(frame.axis === 'x' ? by * width : 0, frame.axis === 'y' ? by * height : 0)
        drawFrame(brush, layer, this.canvas)
        brush.restore()
      }
      return
    }
    drawFrame(brush, outgoing, this.canvas)
    brush.save()
    if (frame.kind === 'blend') this.#blend(frame, incoming)
    else if (frame.kind === 'wipe') {
      brush.beginPath()
      brush.rect(frame.left * width, 0, width, height)
      brush.clip()
      drawFrame(brush, incoming, this.canvas)
    } else if (frame.kind === 'squares') {
      this.#blend({ outgoing: 1 - frame.incoming, incoming: frame.incoming }, incoming)
      this.#coarsen(frame.side * Math.min(width, height))
    } else {
      const spare = this.#drawSpare(incoming)
      spare.globalCompositeOperation = 'destination-in'
      spare.fillStyle = this.#maskOf(frame, spare)
      spare.fillRect(0, 0, width, height)
      spare.globalCompositeOperation = 'source-over'
      brush.drawImage(spare.canvas, 0, 0)
    }
    brush.restore()
  }

  #blend({ outgoing, incoming: share }: { outgoing: number; incoming: number }, incoming: Layer): void {
    const brush = this.#brush
    const leavesBlack = outgoing + share < 0.999
    if (leavesBlack) {
      brush.globalAlpha = 1 - outgoing
      brush.fillStyle = '#000'
      brush.fillRect(0, 0, this.canvas.width, this.canvas.height)
    } else if (isPlain(incoming)) {
      drawFrame(brush, incoming, this.canvas, share)
      return
    }
    const spare = this.#drawSpare(incoming)
    brush.globalAlpha = share
    brush.globalCompositeOperation = leavesBlack ? 'lighter' : 'source-over'
    brush.drawImage(spare.canvas, 0, 0)
  }

  /** Each square takes the colour of its middle. */
  #coarsen(side: number): void {
    if (side < 1) return
    const { width, height } = this.canvas
    const [across, down] = [Math.ceil(width / side), Math.ceil(height / side)]
    const spare = this.#sizedSpare()
    spare.imageSmoothingEnabled = false
    spare.drawImage(this.canvas, 0, 0, across * side, down * side, 0, 0, across, down)
    spare.imageSmoothingEnabled = true
    this.#brush.globalAlpha = 1
    this.#brush.globalCompositeOperation = 'source-over'
    this.#brush.imageSmoothingEnabled = false
    this.#brush.drawImage(spare.canvas, 0, 0, across, down, 0, 0, across * side, down * side)
    this.#brush.imageSmoothingEnabled = true
  }

  #maskOf(frame: Extract<TransitionFrame, { kind: 'grain' | 'circle' }>, brush: Brush): CanvasGradient | CanvasPattern {
    const { width, height } = this.canvas
    if (frame.kind === 'circle') {
      const [x, y] = [width / 2, height / 2]
      const gradient = brush.createRadialGradient(x, y, 0, x, y, Math.hypot(x, y))
      for (const { distance, incoming } of frame.stops) gradient.addColorStop(distance, `rgba(0, 0, 0, ${incoming})`)
      return gradient
    }
    return brush.createPattern(grainTile(frame.incoming) as HTMLCanvasElement, 'repeat') as CanvasPattern
  }

  #drawSpare(layer: Layer): Brush {
    const spare = this.#sizedSpare()
    drawFrame(spare, layer, this.canvas)
    return spare
  }

  #sizedSpare(): Brush {
    this.#spare ??= brushOf(document.createElement('canvas'))
    const { canvas } = this.#spare
    if (canvas.width !== this.canvas.width) canvas.width = this.canvas.width
    if (canvas.height !== this.canvas.height) canvas.height = this.canvas.height
    return this.#spare
  }
}
