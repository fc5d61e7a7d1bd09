import './drag-image.css'

const ELEMENT_ID = 'quorix-material-drag-image'

/** Such as "3 个视频". */
export const dragCountLabel = (count: number, unitLabel: string): string =>
  `${Math.max(1, Math.floor(count))} ${unitLabel}`

/** The element that the web view photographs as drag image; one for the page, out of sight. */
export function ensureDragImageElement(): HTMLElement {
  let element = document.getElementById(ELEMENT_ID)
  if (!element) {
    element = document.createElement('div')
    element.id = ELEMENT_ID
    element.className = 'material-drag-image'
    element.ariaHidden = 'true'
    const count = document.createElement('span')
    count.className = 'material-drag-image__count'
    element.append(count)
    document.body.append(element)
  }
  return element
}

export interface MultiDragImage {
  count: number
  cover?: string
  unitLabel: string
}

/** For drags of several items; a single one keeps the web view's own image. */
export function setMultiDragImage(
  data: Pick<DataTransfer, 'setDragImage'> | undefined | null,
  { count, cover, unitLabel }: MultiDragImage,
): boolean {
  if (!Number.isFinite(count) || count <= 1 || !data?.setDragImage) return false
  const element = ensureDragImageElement()
  element.style.backgroundImage = cover ? `url(${JSON.stringify(cover)})` : 'none'
  if (element.firstElementChild) element.firstElementChild.textContent = dragCountLabel(count, unitLabel)
  data.setDragImage(element, 60, 40)
  return true
}
