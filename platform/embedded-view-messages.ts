// What an <embedded-view> and the main side tell each other. No Node and no browser types: both sides compile it.

export interface ViewOptions {
  url: string
  partition: string
  userAgent?: string
  width: number
  height: number
  scale: number
}

/** What the user does on the live picture, in the view's own pixels. */
export type ViewInput =
  | {
      kind: 'mousePressed' | 'mouseReleased' | 'mouseMoved'
      x: number
      y: number
      clickCount: number
      modifiers: number
    }
  | { kind: 'mouseWheel'; x: number; y: number; deltaX: number; deltaY: number }
  | { kind: 'keyDown' | 'keyUp'; key: string; code: string; keyCode: number; text?: string; modifiers: number }

export type ViewEvent =
  | { name: 'navigated' | 'ready' | 'stopped'; detail: { url: string } }
  | { name: 'failed'; detail: { url: string; code: number; description: string; mainFrame: boolean } }
  /** JPEG as Base64. */
  | { name: 'picture'; detail: string }
