// A run that fails or is given up leaves sentences behind which the service speaks all the same. Whoever asks for the
// same words in the same voice soon afterwards gets that speech: sent again under its UUID, it is paid for once.
import type { TtsRequestItem } from '../../common/records/voice'
import { currentUserId } from '../account/current-user'
import { ORDER_KEPT_MS } from '../task-center/paid-order'

export interface OrderedSpeech {
  /** By which the service knows it. */
  uuid: string
  /** Nothing before it was sent for the first time. */
  orderedAt?: number
}

const unclaimed = new Map<string, OrderedSpeech[]>()

const isKept = ({ orderedAt }: OrderedSpeech): boolean =>
  orderedAt !== undefined && Date.now() - orderedAt < ORDER_KEPT_MS

const wordsOf = ({ clientUuid: _, ...sentence }: TtsRequestItem, persist: 0 | 1): string =>
  JSON.stringify([currentUserId(), persist, sentence])

export function leaveSpeech(orders: readonly (OrderedSpeech & { item: TtsRequestItem })[], persist: 0 | 1): void {
  for (const [words, left] of unclaimed) if (!left.some(isKept)) unclaimed.delete(words)
  for (const { item, uuid, orderedAt } of orders.filter(isKept)) {
    const words = wordsOf(item, persist)
    unclaimed.set(words, [...(unclaimed.get(words) ?? []), { uuid, orderedAt }])
  }
}

/** For one asker alone. */
export function claimSpeech(item: TtsRequestItem, persist: 0 | 1): OrderedSpeech | undefined {
  const words = wordsOf(item, persist)
  const [speech, ...others] = unclaimed.get(words)?.filter(isKept) ?? []
  unclaimed.set(words, others)
  return speech
}
