type Stopper = () => void

const stoppers = new Set<Stopper>()

/** For every player of voice samples: adds what silences it, and answers how to take that away again. */
export function registerAudioStopper(stop: Stopper): () => void {
  stoppers.add(stop)
  return () => {
    stoppers.delete(stop)
  }
}

export function stopAllAuditions(): void {
  for (const stop of [...stoppers])
    try {
      stop()
    } catch {
      // A player that can't be stopped must not keep the others sounding.
    }
}
