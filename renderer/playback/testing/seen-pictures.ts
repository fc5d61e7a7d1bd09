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
  const follow = (video: HTMLVideoElement) =>
    video.requestVideoFrameCallback((_now, { mediaTime }) => {
      shown.set(video, mediaTime)
      follow(video)
    })
  const drawImage = CanvasRenderingContext2D.prototype.drawImage
  CanvasRenderingContext2D.prototype.drawImage = function (this: CanvasRenderingContext2D, ...drawing: unknown[]) {
    Reflect.apply(drawImage, this, drawing)
    const [video] = drawing
    if (!(video instanceof HTMLVideoElement)) return
    if (!shown.has(video)) follow(video)
    const seconds = video.paused ? video.currentTime : (shown.get(video) ?? video.currentTime)
    const picture = { clip: video.src.split('/').pop() ?? '', frame: Math.floor(seconds * framesPerSecond + 0.01) }
    const last = seen.at(-1)
    if (last?.clip !== picture.clip || last.frame !== picture.frame) seen.push({ at: performance.now(), ...picture })
  }
  return seen
}
