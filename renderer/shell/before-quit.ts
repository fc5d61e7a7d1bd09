export const BEFORE_QUIT_HOOK_TIMEOUT_MS = 5000

/** What becomes of work that was not saved yet when the window or the login ends; the worst comes last. */
const FATES = ['saved', 'kept', 'lost'] as const
/** Kept means: on this machine, until the server can have it. */
export type WorkFate = (typeof FATES)[number]

export const worstOf = (fates: readonly unknown[]): WorkFate =>
  FATES.findLast((fate) => fates.includes(fate)) ?? 'saved'

/** Saves what its page still holds, and may answer what became of that. */
type Hook = () => unknown
const hooks = new Set<Hook>()

export function registerBeforeQuitHook(hook: Hook): () => void {
  hooks.add(hook)
  return () => void hooks.delete(hook)
}

/** Settles when every hook has ended, however it ended, or when the longest wait is over. Never rejects. */
export async function runBeforeQuitHooks(): Promise<WorkFate> {
  if (!hooks.size) return 'saved'
  const fates: unknown[] = []
  const ended = Promise.allSettled([...hooks].map(async (hook) => fates.push(await hook())))
  let timer: number | undefined
  const timeout = new Promise((resolve) => {
    timer = window.setTimeout(resolve, BEFORE_QUIT_HOOK_TIMEOUT_MS)
  })
  await Promise.race([ended, timeout])
  window.clearTimeout(timer)
  return worstOf(fates)
}
