// Spoken sentences on their way into films: measured, and kept on this machine.
import { probeAudioDuration } from '../../voice/tts-client'

/** How many sentences are measured at once. Any more, and the last ones run out of the time that a measuring has. */
export const DUB_LOCALIZE_WORKERS = 4
export const DUB_CACHE_TIMEOUT_MS = 15_000

export interface DubbedSource {
  url: string
  /** 0 when it can't be found out. */
  durationSeconds: number
  /** Under which players and films find the sound in the media cache: the UUID it was first asked for with. */
  materialId: string
}

/** Resolves when the sound is in the media cache, or can't be brought there in time. */
export async function cacheDubbedAudio({ materialId, url }: Pick<DubbedSource, 'materialId' | 'url'>): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const timeout = new Promise<void>((resolve) => {
    timer = setTimeout(resolve, DUB_CACHE_TIMEOUT_MS)
  })
  const cached = window.timeline.cacheMedia({ materialId, url }).then(
    () => undefined,
    () => undefined,
  )
  await Promise.race([cached, timeout])
  clearTimeout(timer)
}

/** Take a few at a time, with `inPool`. Never rejects. */
export async function localizeDubbedAudio(source: Omit<DubbedSource, 'durationSeconds'>): Promise<DubbedSource> {
  const [durationSeconds] = await Promise.all([probeAudioDuration(source.url), cacheDubbedAudio(source)])
  return { ...source, durationSeconds }
}
