/*
 * Merges Bridge into the global Window type, so page code can use the installed objects with their
 * types; it adds nothing at run time.
 */
import type { Bridge } from './objects'

declare global {
  interface Window extends Bridge {}
}
