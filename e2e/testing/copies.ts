import type { Page } from 'playwright-core'
import { PATIENCE_MS } from './application'

/** Waits for the copies of unsaved work that are being written: whatever is asked of their store comes behind them. */
export const copiesWritten = (page: Page): Promise<void> =>
  page.evaluate(async (patience) => {
    const late = new Promise((_, reject) => setTimeout(reject, patience, new Error('The store does not answer')))
    const opening = indexedDB.open('unsaved-work')
    await Promise.race([late, new Promise((resolve) => opening.addEventListener('success', resolve))])
    const turn = opening.result.transaction([...opening.result.objectStoreNames], 'readwrite')
    await Promise.race([late, new Promise((resolve) => turn.addEventListener('complete', resolve))])
    opening.result.close()
  }, PATIENCE_MS)
