import { failureText } from '../../../../common/errors'
import type { MixProject } from '../../../../common/records/mix-project'
import type { TtsMediaPatch } from '../../../model/commands/redub'
import { newClientUuid } from '../../../voice/tts-client'
import { isTtsCancelled } from '../../../voice/tts-retry'
import { isVoicePresent, voiceSource } from './reading-voices'
import type { ReadingSurroundings, Readings } from './readings'
import { cacheAudio } from './spoken-audio'
import { repairVoiceLinks, type VoiceLink, voiceLinksOf } from './voice-links'

/** Speaks anew what nobody has any more. */
async function speakAgain(lost: readonly VoiceLink[], readings: Readings): Promise<TtsMediaPatch[]> {
  const signal = readings.begin(2 * lost.length)
  try {
    const items = lost.map(({ voice, sourceText }) => ({
      clientUuid: newClientUuid(),
      text: sourceText.trim(),
      ...voiceSource(voice),
    }))
    const spoken = await readings.speak(items, signal)
    const patches: TtsMediaPatch[] = []
    for (const [index, { clipId, voice }] of lost.entries()) {
      const { audioUrl, audioExpireTime, spokenAs: clientUuid = '' } = spoken[index] ?? {}
      if (audioUrl) {
        const localPath = await cacheAudio(clientUuid, audioUrl)
        const source = { voiceId: 0, ...voiceSource(voice) }
        patches.push({ clipId, mediaUrl: audioUrl, localPath, audioExpireTime, clientUuid, ...source })
      }
      readings.progress(signal, lost.length + index + 1)
    }
    return patches
  } finally {
    readings.end(signal)
  }
}

/** After a task was opened. `isCurrent` is false as soon as the page shows another project. */
export async function refreshExpiredVoiceLinks(
  project: MixProject,
  readings: Readings,
  { session, voices, getText, toast }: ReadingSurroundings,
  isCurrent: () => boolean,
): Promise<void> {
  const links = voiceLinksOf(project, voices.state.voiceId)
  if (links.length === 0) return
  const { patches, hasBroken, lost } = await repairVoiceLinks(links)
  if (!isCurrent()) return
  const t = getText()
  const send = (all: TtsMediaPatch[]) => {
    if (all.length > 0) session.orders.send('voiceTtsMediaPatchRequest', { patches: all })
  }
  const speakable = lost.filter(({ voice, sourceText }) => isVoicePresent(voice) && sourceText.trim() !== '')
  if (speakable.length === 0) {
    send(patches)
    if (hasBroken && patches.length > 0) toast(t('mixEdit.toast.refreshedLinks', { count: patches.length }))
    return
  }
  toast(t('mixEdit.toast.linksExpired', { count: speakable.length }))
  try {
    const spoken = await speakAgain(speakable, readings)
    if (!isCurrent()) return
    send([...patches, ...spoken])
    if (spoken.length > 0) toast(t('mixEdit.toast.resynthesized', { count: spoken.length }))
  } catch (failure) {
    // What was found again is found once more when the task is opened the next time.
    if (!isCurrent() || isTtsCancelled(failure)) return
    const message = failureText(failure) || t('common.unknownError')
    toast(t('mixEdit.toast.resynthFailed', { message }))
  }
}
