// Tells which pictures of numbered clips a canvas shows, and when. Each picture has its number in a row of black and white boxes
// along the top, and its clip's number in a second row.

export interface SeenPicture {
  at: number
  clip: number
  frame: number
}

const BOXES = 10

export function watchPictures(): SeenPicture[] {
  const seen: SeenPicture[] = []
  const drawImage = CanvasRenderingContext2D.prototype.drawImage
  const boxes = new OffscreenCanvas(BOXES, 2).getContext('2d', { willReadFrequently: true })
  const read = (video: HTMLVideoElement): SeenPicture => {
    boxes?.drawImage(video, 0, 0, video.videoWidth, video.videoHeight / 10, 0, 0, BOXES, 2)
    const { data = [] } = boxes?.getImageData(0, 0, BOXES, 2) ?? {}
    const numberIn = (row: number) =>
      Array.from({ length: BOXES }, (_, box) => ((data[(row * BOXES + box) * 4] ?? 0) > 127 ? 2 ** box : 0)).reduce(
        (sum, bit) => sum + bit,
        0,
      )
    return { at: performance.now(), frame: numberIn(0), clip: numberIn(1) }
  }
  CanvasRenderingContext2D.prototype.drawImage = function (this: CanvasRenderingContext2D, ...drawing: unknown[]) {
    Reflect.apply(drawImage, this, drawing)
    const [source] = drawing
    if (!(source instanceof HTMLVideoElement)) return
    const picture = read(source)
    const last = seen.at(-1)
    if (last?.clip !== picture.clip || last.frame !== picture.frame) seen.push(picture)
  }
  return seen
}
