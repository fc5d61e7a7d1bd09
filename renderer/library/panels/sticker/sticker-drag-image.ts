const SIZE = 84
const PICTURE_SIZE = 68
const RADIUS = 12

/** Draws the sticker whole on a dark tile: the web view would photograph the card around it. */
export function setStickerDragImage(data: DataTransfer, picture: HTMLImageElement | null): void {
  if (!picture?.complete || !picture.naturalWidth) return
  const { naturalWidth, naturalHeight } = picture
  const canvas = document.createElement('canvas')
  canvas.width = SIZE
  canvas.height = SIZE
  // It has to be in the document while the picture is taken.
  canvas.style.cssText = 'position:fixed;left:-200px;top:-200px;pointer-events:none'
  const context = canvas.getContext('2d')
  if (!context) return
  context.fillStyle = 'rgba(32, 35, 40, 0.92)'
  context.beginPath()
  context.roundRect(0, 0, SIZE, SIZE, RADIUS)
  context.fill()
  const scale = Math.min(PICTURE_SIZE / naturalWidth, PICTURE_SIZE / naturalHeight)
  const [width, height] = [naturalWidth * scale, naturalHeight * scale]
  context.drawImage(picture, (SIZE - width) / 2, (SIZE - height) / 2, width, height)
  document.body.append(canvas)
  data.setDragImage(canvas, SIZE / 2, SIZE / 2)
  setTimeout(() => canvas.remove(), 120)
}
