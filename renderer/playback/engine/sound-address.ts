// Copies of voices on this machine play under an address that the main side gives out for their path.
const ADDRESS = /^[a-z][a-z\d+.-]+:/i
/** Measuring a file takes the main side a moment, and its answer holds for the session. */
const addresses = new Map<string, Promise<string | undefined>>()

async function register(id: string, path: string): Promise<string | undefined> {
  try {
    const answer = await window.easyMix.registerLocalMedia({ id, path })
    return answer.ok ? answer.playUrl : undefined
  } catch {
    return undefined
  }
}

/** Nothing for a file that is gone. */
export function playableAddress(id: string, file: string): string | Promise<string | undefined> {
  if (ADDRESS.test(file) && !/^[a-z]:[\\/]/i.test(file)) return file
  const known = addresses.get(file)
  if (known) return known
  const answer = register(id, file)
  addresses.set(file, answer)
  // What is missing may come back, as the files of a disk do that is plugged in again.
  void answer.then((address) => address ?? addresses.delete(file))
  return answer
}
