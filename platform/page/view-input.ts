import type { ViewInput } from '../embedded-view-messages'

type Modifiers = Pick<KeyboardEvent, 'altKey' | 'ctrlKey' | 'metaKey' | 'shiftKey'>
const bits = ({ altKey, ctrlKey, metaKey, shiftKey }: Modifiers) =>
  Number(altKey) + 2 * Number(ctrlKey) + 4 * Number(metaKey) + 8 * Number(shiftKey)

const MOUSE = { pointerdown: 'mousePressed', pointerup: 'mouseReleased', pointermove: 'mouseMoved' } as const

/** Hands on what the user does on an element that shows a picture of `size()`. */
export function forwardInput(
  element: HTMLElement,
  size: () => { width: number; height: number },
  send: (input: ViewInput) => void,
) {
  const place = ({ clientX, clientY }: MouseEvent) => {
    const box = element.getBoundingClientRect()
    const { width, height } = size()
    return { x: ((clientX - box.left) * width) / box.width, y: ((clientY - box.top) * height) / box.height }
  }
  for (const type of ['pointerdown', 'pointerup', 'pointermove'] as const)
    element.addEventListener(type, (event) => {
      if (type === 'pointermove' || event.button === 0)
        send({ kind: MOUSE[type], ...place(event), clickCount: type === 'pointermove' ? 0 : 1, modifiers: bits(event) })
    })
  element.addEventListener('wheel', (event) => {
    event.preventDefault()
    send({ kind: 'mouseWheel', ...place(event), deltaX: event.deltaX, deltaY: event.deltaY })
  })
  const forwardKey = (event: KeyboardEvent) => {
    // Leads on to the next element, as elsewhere in the page.
    if (event.key === 'Tab') return
    event.preventDefault()
    const { key, code, keyCode } = event
    const types = key.length === 1 && !event.ctrlKey && !event.metaKey
    const text = event.type === 'keyup' ? undefined : key === 'Enter' ? '\r' : types ? key : undefined
    send({ kind: event.type === 'keyup' ? 'keyUp' : 'keyDown', key, code, keyCode, text, modifiers: bits(event) })
  }
  element.addEventListener('keydown', forwardKey)
  element.addEventListener('keyup', forwardKey)
}
