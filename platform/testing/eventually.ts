import { vi } from 'vitest'

/** Waits until the check passes; generous, since tests share the machine. */
export const eventually = <T>(check: () => T | Promise<T>) => vi.waitFor(check, { timeout: 60_000, interval: 30 })
