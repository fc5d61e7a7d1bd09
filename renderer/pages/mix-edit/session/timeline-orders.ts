import type { TimelineEditorProps, TimelineRequests } from '../../../timeline/timeline-contract'
import { Store } from '../../../ui/store'

export type OrderKind = Exclude<keyof TimelineRequests, 'playheadRequest'>
export type OrderOf<Kind extends keyof TimelineRequests> = Omit<NonNullable<TimelineRequests[Kind]>, 'requestId'>

/** The props of the timeline through which the page changes it. */
export type TimelineOrderProps = TimelineRequests & Pick<TimelineEditorProps, 'editGestureStart' | 'editGestureEnd'>

/**
 * What the page wants of the timeline, in the order in which it was asked. A prop holds one request, so the next one
 * waits until the timeline has seen it.
 */
export class TimelineOrders extends Store<TimelineOrderProps> {
  #waiting: TimelineOrderProps[] = []
  /** What a timeline has when it appears, it takes for answered. */
  #hasTimeline = false
  #isSeen = true
  #count = 0

  constructor() {
    super({})
  }

  send<Kind extends OrderKind>(kind: Kind, order: OrderOf<Kind>): void {
    this.#add({ [kind]: { ...order, requestId: ++this.#count } })
  }

  /** Of several places only the newest counts, so nothing waits. */
  movePlayhead(seconds: number, isSought = false, shotId?: string): void {
    this.set({ playheadRequest: { seconds, isSought, shotId, requestId: ++this.#count } })
  }

  beginGesture = (): void => this.#add({ editGestureStart: ++this.#count })
  endGesture = (): void => this.#add({ editGestureEnd: ++this.#count })

  /** A timeline is there to be asked. Answers how to say that it is gone. */
  attach = (): (() => void) => {
    this.#hasTimeline = true
    this.#isSeen = true
    this.#next()
    return () => {
      this.#hasTimeline = false
    }
  }

  /** To be called when the timeline was drawn with these props. */
  seen(props: TimelineOrderProps): void {
    if (props !== this.state) return
    this.#isSeen = true
    this.#next()
  }

  /** Another project comes: what was meant for the last one must not reach it. */
  forget(): void {
    this.#waiting = []
    this.#isSeen = true
    this.set(Object.fromEntries(Object.keys(this.state).map((kind) => [kind, undefined])))
  }

  #add(order: TimelineOrderProps): void {
    this.#waiting.push(order)
    this.#next()
  }

  #next(): void {
    if (!this.#hasTimeline || !this.#isSeen) return
    const order = this.#waiting.shift()
    if (!order) return
    this.#isSeen = false
    this.set(order)
  }
}
