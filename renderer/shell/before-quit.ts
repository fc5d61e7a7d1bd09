export const BEFORE_QUIT_HOOK_TIMEOUT_MS = 5000

type Hook = () => unknown
const hooks = new Set<Hook>()

export function registerBeforeQuitHook(hook: Hook): () => void {
  hooks.add(hook)
  return () => void hooks.delete(hook)
}

/** Settles when every hook has ended, however it ended, or when the longest wait is over. Never rejects. */
export async function runBeforeQuitHooks(): Promise<void> {
  if (!hooks.size) return
  const ended = Promise.allSettled([...hooks].map(async (hook) => hook()))
  let timer: number | undefined
  const timeout = new Promise((resolve) => {
    timer = window.setTimeout(resolve, BEFORE_QUIT_HOOK_TIMEOUT_MS)
  })
  await Promise.race([ended, timeout])
  window.clearTimeout(timer)
}
