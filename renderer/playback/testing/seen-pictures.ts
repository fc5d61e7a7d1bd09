// Tells which pictures of which clips a canvas shows, and when. Reading them from the canvas would cost more than drawing them.

export interface SeenPicture {
  at: number
  /** Name of its file. */
  clip: string
  frame: number
}

export function watchPictures(framesPerSecond: number): SeenPicture[] {
  const seen: SeenPicture[] = []
  /** Seconds in its file of what each video shows. */
  const shown = new WeakMap<HTMLVideoElement, number>()
  const request = HTMLVideoElement.prototype.requestVideoFrameCallback
  HTMLVideoElement.prototype.requestVideoFrameCallback = function (this: HTMLVideoElement, callback) {
    return request.call(this, (now, metadata) => {
      shown.set(this, metadata.mediaTime)
      callback(now, metadata)
    })
  }
  let drawn: SeenPicture | undefined
  const note = () => {
    const last = seen.at(-1)
    if (drawn && (last?.clip !== drawn.clip || last.frame !== drawn.frame)) seen.push(drawn)
    drawn = undefined
  }
  const drawImage = CanvasRenderingContext2D.prototype.drawImage
  CanvasRenderingContext2D.prototype.drawImage = function (this: CanvasRenderingContext2D, ...drawing: unknown[]) {
    Reflect.apply(drawImage, this, drawing)
    const [video] = drawing
    if (!(video instanceof HTMLVideoElement)) return
    const seconds = video.paused ? video.currentTime : (shown.get(video) ?? video.currentTime)
    // Of two that a transition mixes, the one that comes is drawn last, and moves.
    if (!drawn) queueMicrotask(note)
    const frame = Math.floor(seconds * framesPerSecond + 0.01)
    drawn = { at: performance.now(), clip: video.src.split('/').pop() ?? '', frame }
  }
  return seen
}
