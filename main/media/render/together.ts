type Work<T> = (signal: AbortSignal) => Promise<T>

/** Runs works side by side. The first failure ends the others, and is passed on once they have ended. */
export async function together<T extends unknown[]>(
  signal: AbortSignal,
  works: readonly [...{ [Place in keyof T]: Work<T[Place]> }],
): Promise<T> {
  const stop = new AbortController()
  const either = AbortSignal.any([signal, stop.signal])
  const running = works.map(async (work) => {
    try {
      return await work(either)
    } catch (failure) {
      stop.abort(failure)
      throw failure
    }
  })
  await Promise.allSettled(running)
  stop.signal.throwIfAborted()
  return (await Promise.all(running)) as T
}
