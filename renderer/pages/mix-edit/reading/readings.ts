import { failureText } from '../../../../common/errors'
import { inPool } from '../../../../common/in-pool'
import type { MixClip } from '../../../../common/records/mix-project'
import type { TtsRequestItem } from '../../../../common/records/voice'
import type { Translate } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import type { TtsImportLine, VoiceImportMode } from '../../../model/commands/voice-import'
import { voiceIdentityOf } from '../../../model/commands/voice-queries'
import { findClip, storyboardSlotById } from '../../../model/document/lookup'
import { clampVoiceSpeed, getVoiceSpeed } from '../../../model/tidy/voice-speed'
import { Store } from '../../../ui/store'
import { isTtsSettled } from '../../../voice/tts-calls'
import { newClientUuid, runTtsBatch, type SpokenItem } from '../../../voice/tts-client'
import { isTtsCancelled } from '../../../voice/tts-retry'
import { DUB_LOCALIZE_WORKERS } from '../../../workbench/dubbing/dubbed-audio'
import { hasScriptText, type ScriptRow } from '../script/script-rows'
import type { EditorSession } from '../session/editor-session'
import { getFollowTextUpdate } from './follow-text'
import { isVoicePresent, type ReadingVoices, type ReadVoice, voiceSource } from './reading-voices'
import { type SlotText, slotReadText } from './slot-text'
import { keepAudio } from './spoken-audio'

export interface ReadingState {
  /** Covers the page until it ends or is cancelled. */
  isReading: boolean
  /** Until the timeline has taken the voices of a whole script. */
  isBatchBusy: boolean
  done: number
  total: number
  /** The user has to say what happens to the voices that are there. */
  question?: { voice: ReadVoice; speed?: number }
}

const IDLE: ReadingState = { isReading: false, isBatchBusy: false, done: 0, total: 0 }

export interface ReadingSurroundings {
  session: EditorSession
  voices: ReadingVoices
  getRows: () => readonly ScriptRow[]
  /** The translator of the moment. */
  getText: () => Translate
  toast: (message: string) => void
}

/** A text clip that was read, and what was said with which voice. */
interface ClipReading {
  voice: ReadVoice
  text: string
}

interface SlotReading {
  clip?: MixClip
  /** Newer than the clip's own. */
  text?: string
  voice?: ReadVoice
  speed?: number
}

const isSameVoice = (a: ReadVoice, b: ReadVoice): boolean =>
  (a.voiceId ?? 0) === (b.voiceId ?? 0) &&
  (a.userVoiceId ?? 0) === (b.userVoiceId ?? 0) &&
  (a.ossKey ?? '') === (b.ossKey ?? '')

/** Turns texts into speech, one reading at a time: the next one ends the last. */
export class Readings extends Store<ReadingState> {
  readonly #page: ReadingSurroundings
  readonly #readings = new Map<string, ClipReading>()
  #run?: AbortController

  constructor(page: ReadingSurroundings) {
    super(IDLE)
    this.#page = page
  }

  /** Opens the progress over the page; its signal tells when somebody wants this reading no more. */
  begin(total: number): AbortSignal {
    this.#run?.abort()
    this.#run = new AbortController()
    this.set({ ...IDLE, isReading: true, total, question: undefined })
    return this.#run.signal
  }

  progress(signal: AbortSignal, done: number): void {
    if (!signal.aborted) this.set({ done })
  }

  end(signal: AbortSignal): void {
    if (this.#run?.signal !== signal) return
    this.#run = undefined
    this.set(IDLE)
  }

  cancel = (): void => {
    this.#run?.abort()
    this.#run = undefined
    this.set({ ...IDLE, question: undefined })
    this.#say('mixEdit.toast.readCancelled')
  }

  /** The page goes: nobody is left who could take the voices. */
  leave(): void {
    this.#run?.abort()
    this.#run = undefined
  }

  dropQuestion = (): void => this.set({ question: undefined })

  /** The button of the read-aloud panel. */
  start = () => {
    const { session, voices, getRows } = this.#page
    const voice = voices.current
    if (!isVoicePresent(voice)) return this.#say('mixEdit.toast.pickVoiceFirst')
    const { readMode, clip } = session.selection.state
    if (readMode === 'single') {
      if (!clip) return this.#say('mixEdit.toast.selectVoiceClipFirst')
      void this.readSlot({ voice })
      return
    }
    if (!getRows().some(hasScriptText)) return this.#say('mixEdit.toast.noLinesInScript')
    const hasVoices = session.project?.tracks.some((track) => track.voiceLane && track.clips.length > 0)
    if (hasVoices) this.set({ question: { voice } })
    else void this.readScript('overwrite', voice)
  }

  /** Speaks the slot of a text anew. */
  async readSlot({ clip, text, voice, speed }: SlotReading): Promise<void> {
    const { session, voices } = this.#page
    const target = clip ?? session.selection.state.clip
    const slot = target && session.project && slotReadText(session.project, target, text)
    const chosen = voice ?? voices.current
    if (!target || !slot || !chosen) return this.#say('mixEdit.toast.noVoiceGroup')
    const signal = this.begin(2)
    try {
      const input = await this.#speakSlot(slot, chosen, signal)
      if (signal.aborted || !input) return
      this.#readings.set(target.id, { voice: chosen, text: slot.text })
      session.orders.send('voiceRedubRequest', { input: { ...input, playbackSpeed: speed } })
    } catch (failure) {
      this.#sayFailure(signal, failure, 'mixEdit.toast.readFailed')
    } finally {
      this.end(signal)
    }
  }

  /** Shots that the user has taken off the timeline are not spoken. It may also know none by its name. */
  #rowsOnTimeline(): readonly ScriptRow[] {
    const { project } = this.#page.session
    const rows = this.#page.getRows()
    const known = project ? rows.filter(({ id }) => storyboardSlotById(project, id)) : []
    return known.length > 0 ? known : rows
  }

  /** Every line of the script becomes a voice of its shot. Nothing is written before all of it is spoken. */
  async readScript(mode: VoiceImportMode, voice?: ReadVoice, speed?: number): Promise<void> {
    const { question } = this.state
    const chosen = voice ?? question?.voice ?? this.#page.voices.current
    this.dropQuestion()
    if (!chosen) return
    const playbackSpeed = clampVoiceSpeed(speed ?? question?.speed ?? getVoiceSpeed())
    const rows = this.#rowsOnTimeline()
    const items = rows.flatMap(({ id, lines }) =>
      lines
        .map((line) => line.trim())
        .filter(Boolean)
        .map((text) => ({ rowId: id, request: { clientUuid: newClientUuid(), text, ...voiceSource(chosen) } })),
    )
    if (items.length === 0) return this.#say('mixEdit.toast.noTextToRead')
    const signal = this.begin(2 * items.length)
    this.set({ isBatchBusy: true })
    try {
      const spoken = await this.speak(
        items.map(({ request }) => request),
        signal,
      )
      let done = items.length
      const kept = await inPool(items, DUB_LOCALIZE_WORKERS, async ({ request }, index) => {
        if (signal.aborted) return
        const { audioUrl = '', audioExpireTime, spokenAs: clientUuid = request.clientUuid } = spoken[index] ?? {}
        const audio = await keepAudio(clientUuid, audioUrl)
        this.progress(signal, ++done)
        return { ...request, clientUuid, ...audio, voiceName: chosen.name, audioUrl, audioExpireTime }
      })
      if (signal.aborted) return
      const lines = new Map<string, TtsImportLine[]>()
      for (const [index, { rowId }] of items.entries()) {
        const line = kept[index]
        if (line) lines.set(rowId, [...(lines.get(rowId) ?? []), line])
      }
      this.#page.session.orders.send('voiceTtsImportRequest', {
        rows: rows.map(({ id }) => ({ storyboardClipId: id, lines: lines.get(id) ?? [] })),
        mode,
        speed: playbackSpeed,
      })
    } catch (failure) {
      this.#sayFailure(signal, failure, 'mixEdit.toast.batchReadFailed')
    } finally {
      this.end(signal)
    }
  }

  /** An edited text is read again when the user wants that, and something new is to be said. */
  followText = (edited: string, clipId = this.#page.session.selection.state.clip?.id) => {
    const { session, voices } = this.#page
    const text = edited.trim()
    if (!getFollowTextUpdate() || !text || !session.project) return
    const clip = findClip(session.project, clipId)?.clip
    if (!clip) return
    const { voiceName: name, ...source } = voiceIdentityOf(session.project, clip.id) ?? {}
    const voice = isVoicePresent(source) ? { ...source, name } : voices.current
    if (!voice) return this.#say('mixEdit.toast.clipNoVoice')
    const last = this.#readings.get(clip.id)
    const wanted = slotReadText(session.project, clip, text)?.text
    if (last && last.text === wanted && isSameVoice(last.voice, voice)) return
    void this.readSlot({ clip, text, voice })
  }

  /** The voice that last read this clip here. */
  voiceOf = (clipId: string): ReadVoice | undefined => this.#readings.get(clipId)?.voice

  /** Answers in the order of the items. */
  async speak(items: readonly TtsRequestItem[], signal: AbortSignal): Promise<SpokenItem[]> {
    const settled = new Set<string>()
    const spoken = await runTtsBatch(items, {
      signal,
      persist: 1,
      onProgress: (answers) => {
        for (const answer of answers) if (isTtsSettled(answer)) settled.add(answer.clientUuid)
        this.progress(signal, settled.size)
      },
      onRetry: ({ failedCount: count, round, totalRounds: total }) =>
        this.#page.toast(this.#page.getText()('mixEdit.toast.ttsRetry', { count, round, total })),
    })
    this.progress(signal, items.length)
    return spoken
  }

  async #speakSlot(slot: SlotText, voice: ReadVoice, signal: AbortSignal) {
    const source = voiceSource(voice)
    const item = { clientUuid: newClientUuid(), text: slot.text, ...source }
    const [answer] = await runTtsBatch([item], { signal, persist: 1 })
    if (signal.aborted || !answer) return undefined
    this.progress(signal, 1)
    const { audioUrl, audioExpireTime, spokenAs: clientUuid } = answer
    const audio = await keepAudio(clientUuid, audioUrl)
    this.progress(signal, 2)
    return { ...slot, clientUuid, voiceId: 0, ...source, voiceName: voice.name, audioUrl, audioExpireTime, ...audio }
  }

  #say(key: I18nKey): void {
    this.#page.toast(this.#page.getText()(key))
  }

  #sayFailure(signal: AbortSignal, failure: unknown, key: I18nKey): void {
    if (signal.aborted || isTtsCancelled(failure)) return
    const t = this.#page.getText()
    const message = failureText(failure) || t('common.unknownError')
    this.#page.toast(t(key, { message }))
  }
}
