import type { TtsVoice, UserVoice } from '../../../../common/records/voice'
import { Store } from '../../../ui/store'

/** The voice of a reading: of the catalogue, cloned, or a sample in the object storage. */
export interface ReadVoice {
  voiceId?: number
  userVoiceId?: number
  ossKey?: string
  name?: string
}

export const isVoicePresent = (voice: ReadVoice | undefined): voice is ReadVoice =>
  !!voice && !!(voice.voiceId || voice.userVoiceId || voice.ossKey)

/** What a speech request needs of a voice: exactly one of its sources. */
export function voiceSource({ voiceId = 0, userVoiceId, ossKey }: ReadVoice) {
  if (userVoiceId) return { userVoiceId }
  return ossKey ? { ossKey } : { voiceId }
}

export interface ClonedReadVoice {
  id: string
  name: string
  userVoiceId: number
  ossKey: string
  previewUrl: string
}

interface ReadingVoicesState {
  /** The catalogue, for names. */
  catalog: readonly TtsVoice[]
  /** Chosen by the user of this page, the latest first. */
  clones: readonly ClonedReadVoice[]
  /** One of the two at most. */
  voiceId?: number
  cloneId?: string
}

/** The voice that the page reads with. */
export class ReadingVoices extends Store<ReadingVoicesState> {
  constructor() {
    super({ catalog: [], clones: [] })
  }

  selectVoice = (voiceId?: number): void => this.set({ voiceId, cloneId: undefined })
  selectClone = (clone?: ClonedReadVoice): void => this.set({ cloneId: clone?.id, voiceId: undefined })

  addClone({ id, name, previewAudioUrl = '' }: UserVoice): ClonedReadVoice {
    const clone = { id: `user:${id}`, name, userVoiceId: id, ossKey: '', previewUrl: previewAudioUrl }
    this.set({ clones: [clone, ...this.state.clones.filter((other) => other.id !== clone.id)] })
    this.selectClone(clone)
    return clone
  }

  nameOf = (voiceId?: number): string | undefined =>
    this.state.catalog.find((voice) => voice.voiceId === voiceId)?.voiceName

  get current(): ReadVoice | undefined {
    const { clones, cloneId, voiceId } = this.state
    const clone = clones.find(({ id }) => id === cloneId)
    if (clone) {
      const { userVoiceId, ossKey, name } = clone
      return userVoiceId ? { userVoiceId, name } : { ossKey, name }
    }
    return voiceId ? { voiceId, name: this.nameOf(voiceId) } : undefined
  }
}
