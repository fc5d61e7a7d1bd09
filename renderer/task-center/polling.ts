/** Milliseconds between two looks at work that runs elsewhere. */
export const POLLING_INTERVALS = { remixRewrite: 10000, remixTtsBatch: 1500, cloneTask: 15000 } as const
/** Base of the wait for a batch of synthesised speech. */
export const TTS_BATCH_TIMEOUT_MS = 120000
