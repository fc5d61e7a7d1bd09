/** Half a frame: the rest is for the page. */
const SLICE_MS = 8

/** Runs a long computation that stops after each of its steps, and lets the page draw and answer the user meanwhile. */
export async function inSlices<Result>(steps: Generator<unknown, Result>, signal: AbortSignal): Promise<Result> {
  for (;;) {
    await scheduler.yield()
    signal.throwIfAborted()
    const end = performance.now() + SLICE_MS
    do {
      const step = steps.next()
      if (step.done) return step.value
    } while (performance.now() < end)
  }
}
