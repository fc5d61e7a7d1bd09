import type { Desktop } from '../../platform/desktop'

let installed: Desktop | undefined

/** The entry names the desktop once, before anything else runs; tests name the one in memory. */
export const installDesktop = (desktop: Desktop) => {
  installed = desktop
}

export function desktop(): Desktop {
  if (!installed) throw new Error('installDesktop has not been called')
  return installed
}
