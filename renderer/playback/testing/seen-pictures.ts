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
  const follow = (video: HTMLVideoElement) => {
    let request = 0
    const ask = () => {
      video.cancelVideoFrameCallback(request)
      request = video.requestVideoFrameCallback((_now, { mediaTime }) => {
        shown.set(video, mediaTime)
        ask()
      })
    }
    ask()
    // One that has waited since before the start is answered late.
    video.addEventListener('play', ask)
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
    if (!shown.has(video)) {
      shown.set(video, video.currentTime)
      follow(video)
    }
    const seconds = video.paused ? video.currentTime : (shown.get(video) ?? video.currentTime)
    // Of two that a transition mixes, the one that comes is drawn last, and moves.
    if (!drawn) queueMicrotask(note)
    const frame = Math.floor(seconds * framesPerSecond + 0.01)
    drawn = { at: performance.now(), clip: video.src.split('/').pop() ?? '', frame }
  }
  return seen
}
