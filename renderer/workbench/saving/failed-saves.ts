import type { Draft } from './draft'

/** Tells of a save that failed. It is tried again by itself, and a second failure of the same change has nothing new to say. */
export function onFailedSave<Doc extends object>(draft: Draft<Doc>, tell: (error: unknown) => void): () => void {
  let isTold = false
  const look = () => {
    const { state, error } = draft.status
    if (state === 'saving') return
    if (error && !isTold) tell(error)
    isTold = Boolean(error)
  }
  look()
  return draft.subscribe(look)
}
