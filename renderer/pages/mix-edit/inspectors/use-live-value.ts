import { useEffect, useState } from 'react'

/** How long the timeline may take to answer before a change counts as refused. */
const ANSWER_MS = 500

/**
 * The project's value, as it is now. What the user sets in between shows at once, until the project has a new value, or
 * has kept its own.
 */
export function useLiveValue<Value>(actual: Value): readonly [Value, (value: Value) => void] {
  const [own, setOwn] = useState<{ value: Value; over: Value }>()
  const isWaiting = own !== undefined && Object.is(own.over, actual)
  // Forgotten with the answer: an undo brings back the value over which it was set.
  if (own && !isWaiting) setOwn(undefined)
  useEffect(() => {
    if (!isWaiting) return
    const refused = setTimeout(() => setOwn(undefined), ANSWER_MS)
    return () => clearTimeout(refused)
  }, [isWaiting])
  return [isWaiting ? own.value : actual, (value) => setOwn({ value, over: actual })]
}
