import { probeAudioDuration } from '../../../voice/tts-client'

/** A copy on this machine, where one can be made; without it the sound plays from its address. */
export async function cacheAudio(clientUuid: string, url: string): Promise<string | undefined> {
  try {
    const answer = await window.timeline.cacheMedia({ materialId: clientUuid, url })
    return answer.ok ? answer.filePath : undefined
  } catch {
    return undefined
  }
}

export async function keepAudio(clientUuid: string, url: string) {
  const [localPath, durationSec] = await Promise.all([cacheAudio(clientUuid, url), probeAudioDuration(url)])
  return { localPath, durationSec }
}
