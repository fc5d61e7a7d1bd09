// Plain JavaScript, since the set-up moves files before anything is built.
const IN_USE = ['EPERM', 'EACCES', 'EBUSY']
const TRIES = 21
const PAUSE_MS = 50

export async function onceFree(change) {
  for (let attempt = 1; ; attempt++)
    try {
      return await change()
    } catch (failure) {
      if (!IN_USE.includes(failure.code) || attempt === TRIES) throw failure
      await new Promise((resolve) => setTimeout(resolve, PAUSE_MS))
    }
}
