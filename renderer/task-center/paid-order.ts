import {
  failureText,
  isInfrastructureErrorMessage,
  NETWORK_FLUCTUATION_MSG,
  REQUEST_TIMED_OUT_MSG,
} from '../../common/errors'

/**
 * From the order on: whoever asks for the same once more gets what nobody has fetched yet. What a service has lost would be
 * waited for in vain each time after that.
 */
export const ORDER_KEPT_MS = 900_000
const MOST_LOOKS = 10
const LOOK_AGAIN_MS = 2000

const TROUBLES = [NETWORK_FLUCTUATION_MSG, REQUEST_TIMED_OUT_MSG]

/** Otherwise it is trouble on the way, which may pass: only the answer may be lost, and the work under way. */
export function isRefusal(failure: unknown): boolean {
  const text = failureText(failure)
  return text === '' || !(isInfrastructureErrorMessage(text) || TROUBLES.some((trouble) => text.includes(trouble)))
}

/**
 * Orders what is paid for. When only the answer was lost on the way, the newest tasks tell, so that nobody orders again:
 * `isIt` knows this order's task among those that colleagues begin at the same time.
 */
export async function placeOrder<Task extends { id: number }, Answer>(
  newest: () => Promise<readonly Task[]>,
  isIt: (task: Task) => boolean,
  order: () => Promise<Answer>,
): Promise<Answer | Task> {
  const before = await newest().catch(() => undefined)
  // One that is older than all of them only took the place of a deleted one.
  const isNew = ({ id }: Task) =>
    !before?.length || (before.every((known) => known.id !== id) && before.some((known) => known.id < id))
  try {
    return await order()
  } catch (failure) {
    for (let look = 0; before && look < MOST_LOOKS; look++) {
      const now = await newest().catch(() => undefined)
      const made = now?.find((task) => isNew(task) && isIt(task))
      if (made) return made
      if (now && isRefusal(failure)) break
      await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_MS))
    }
    throw failure
  }
}
