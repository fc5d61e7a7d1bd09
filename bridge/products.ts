/*
 * Contract for products, typed as unsupported: list can only give an empty list with a message,
 * and the other requests only an error.
 */
import { record } from './member'

/**
 * `ok` is the literal false, so callers have no success branch to handle.
 */
type NoProducts = { ok: false; error: string }

export const products = {
  list: record<(query?: unknown) => { ok: true; items: []; unsupported: true; message: string }>('products:list'),
  preview: record<(request?: unknown) => NoProducts>('products:preview'),
  composition: record<(request?: unknown) => NoProducts>('products:composition'),
  testComposition: record<(request?: unknown) => NoProducts>('products:testComposition'),
  batchExport: record<(request?: unknown) => NoProducts>('products:batchExport'),
}
