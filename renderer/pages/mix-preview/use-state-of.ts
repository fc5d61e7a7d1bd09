import { useCallback, useState } from 'react'

/** State that belongs to `owner` and begins anew with another one. `initial` must not change. */
export function useStateOf<State>(owner: unknown, initial: State): [State, (change: (now: State) => State) => void] {
  const [held, setHeld] = useState({ owner, state: initial })
  const change = useCallback(
    (next: (now: State) => State) =>
      setHeld((last) => ({ owner, state: next(last.owner === owner ? last.state : initial) })),
    [owner, initial],
  )
  return [held.owner === owner ? held.state : initial, change]
}
