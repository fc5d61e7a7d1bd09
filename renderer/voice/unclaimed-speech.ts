// A run that fails or is given up leaves sentences behind which the service speaks all the same. Whoever asks for the
// same words in the same voice soon afterwards gets that speech: sent again under its UUID, it is paid for once.
import type { TtsRequestItem } from '../../common/records/voice'
import { currentUserId } from '../account/current-user'

/** Later the service may have thrown it away. */
const KEPT_MS = 3_600_000

const unclaimed = new Map<string, { clientUuid: string; leftAt: number }[]>()

const wordsOf = ({ clientUuid: _, ...sentence }: TtsRequestItem, persist: 0 | 1): string =>
  JSON.stringify([currentUserId(), persist, sentence])

export function leaveSpeech(item: TtsRequestItem, persist: 0 | 1, clientUuid: string): void {
  const words = wordsOf(item, persist)
  unclaimed.set(words, [...(unclaimed.get(words) ?? []), { clientUuid, leftAt: Date.now() }])
}

/** The UUID of such speech, for one asker alone. */
export function claimSpeech(item: TtsRequestItem, persist: 0 | 1): string | undefined {
  const left = unclaimed.get(wordsOf(item, persist))?.pop()
  return left && Date.now() - left.leftAt < KEPT_MS ? left.clientUuid : undefined
}
