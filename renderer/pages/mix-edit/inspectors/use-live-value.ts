import { createContext, useContext, useEffect, useState } from 'react'

/** How long the timeline may take to answer before a change counts as refused. */
const ANSWER_MS = 500

/** Names the clip whose values are shown, for panels that stay when another one is selected. */
export const ValueOwner = createContext<string | undefined>(undefined)

/**
 * The project's value, as it is now. What the user sets in between shows at once, until the project has a new value, or
 * has kept its own.
 */
export function useLiveValue<Value>(actual: Value): readonly [Value, (value: Value) => void] {
  const owner = useContext(ValueOwner)
  const [own, setOwn] = useState<{ value: Value; over: Value; owner?: string }>()
  const isWaiting = own !== undefined && own.owner === owner && Object.is(own.over, actual)
  // Forgotten with the answer: an undo brings back the value over which it was set.
  if (own && !isWaiting) setOwn(undefined)
  useEffect(() => {
    if (!isWaiting) return
    const refused = setTimeout(() => setOwn(undefined), ANSWER_MS)
    return () => clearTimeout(refused)
  }, [isWaiting])
  return [isWaiting ? own.value : actual, (value) => setOwn({ value, over: actual, owner })]
}
