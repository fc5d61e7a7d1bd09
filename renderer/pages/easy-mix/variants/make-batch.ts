// From what the user chose to a batch of variants: all texts are spoken and measured first.
import { inPool } from '../../../../common/in-pool'
import { translate } from '../../../i18n/translate'
import { probeAudioDuration, runTtsBatch, type TtsBatchOptions } from '../../../voice/tts-client'
import { listUserVoices } from '../../../voice/user-voices'
import { cacheDubbedAudio, DUB_LOCALIZE_WORKERS, type DubbedSource } from '../../../workbench/dubbing/dubbed-audio'
import type { EasyMixPreviewSession } from '../document/preview-session'
import { shotSeconds, shotVoiceTexts } from '../document/shot-texts'
import type { EasyMixVoiceSource } from '../document/voice-sources'
import { buildEasyMixVariants, type EasyMixBatch } from './build-variants'
import { buildEasyMixTtsJobs, type TtsJob } from './voice-jobs'

/** Any more at once, and the last ones run out of the time that a measuring has. */
const MEASURES_AT_ONCE = 6
const SHORTEST_SOUND = 0.05

async function speak(jobs: readonly TtsJob[], onRetry: TtsBatchOptions['onRetry']): Promise<Map<string, string>> {
  const items = jobs.map(({ clientUuid, text, voice }) => {
    const { userVoiceId, ossKey, voiceId } = voice
    return { clientUuid, text, ...(userVoiceId ? { userVoiceId } : ossKey ? { ossKey } : { voiceId }) }
  })
  const spoken = await runTtsBatch(items, { onRetry, persist: 0 })
  return new Map(spoken.map(({ clientUuid, audioUrl }) => [clientUuid, audioUrl]))
}

/** The service does not say why it can't speak; a cloned voice may have been deleted since it was chosen. */
async function nameDeletedVoice(voices: readonly EasyMixVoiceSource[], failure: unknown): Promise<never> {
  const cloned = voices.filter(({ userVoiceId }) => userVoiceId)
  const answer = cloned.length ? await listUserVoices().catch(() => undefined) : undefined
  const known = answer && new Set(answer.voices.map(({ id }) => id))
  const deleted = known && cloned.find(({ userVoiceId = 0 }) => !known.has(userVoiceId))
  throw deleted ? new Error(translate('easyMixBatch.toast.voiceDeleted', { name: deleted.name })) : failure
}

/** A voice of unknown length would be cut off, so one that could not be measured is tried again. */
async function measure(url: string, fallback: number): Promise<number> {
  for (let attempt = 0; attempt < 2; attempt++) {
    const seconds = await probeAudioDuration(url)
    if (seconds > SHORTEST_SOUND) return seconds
  }
  return fallback
}

/** Fails with a text for the user. */
export async function makeEasyMixBatch(
  session: EasyMixPreviewSession,
  onRetry: TtsBatchOptions['onRetry'],
): Promise<EasyMixBatch> {
  const shots = session.shots.map((shot) => ({ shotId: shot.shotId, texts: shotVoiceTexts(shot) }))
  const jobs = buildEasyMixTtsJobs(shots, session.selectedVoiceSources)
  if (!jobs.length) throw new Error(translate('easyMixBatch.toast.noVoiceText'))
  const urls = await speak(jobs, onRetry).catch((failure) => nameDeletedVoice(session.selectedVoiceSources, failure))
  const lengths = new Map(session.shots.map((shot) => [shot.shotId, shotSeconds(shot)]))
  const spoken = new Map<string, DubbedSource>()
  await inPool(jobs, MEASURES_AT_ONCE, async ({ key, clientUuid: materialId, shotId }) => {
    const url = urls.get(materialId)
    if (!url) return
    const durationSeconds = await measure(url, lengths.get(shotId) ?? SHORTEST_SOUND)
    spoken.set(key, { url, materialId, durationSeconds })
  })
  if (!spoken.size) throw new Error(translate('easyMixBatch.toast.ttsEmpty'))
  // An export that follows soon finds them on this machine.
  void inPool([...spoken.values()], DUB_LOCALIZE_WORKERS, cacheDubbedAudio)
  const batch = buildEasyMixVariants(session, spoken)
  if (!batch.variants.length) throw new Error(translate('easyMixBatch.toast.noPreviewCombos'))
  return batch
}
