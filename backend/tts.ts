import { type TtsBatchItem, type TtsVoice, type TtsVoiceCatalog, VOICE_SCENE_NAMES } from '../common/records/voice'
import { badArgument } from './base/refusal'
import { type Call, type Family, members } from './base/routes'
import type { Service } from './base/service'
import type { Speech } from './base/state'
import { VOICES, voiceOf } from './studio/speakers'
import { type Speaker, speak, speakerLike } from './studio/speech'

const DAY_MS = 86_400_000
const KEPT_DAYS = { project: 365, preview: 7 }
// Several sentences share one start of the encoder, which takes longer than the encoding.
const GROUP = 8

const sceneName = (scene: number) => VOICE_SCENE_NAMES[scene] ?? ''

export function openVoices({ objects, programs }: Service): void {
  objects.share('voices', async (name, target) => {
    const voice = voiceOf(Number(name))
    if (voice) await speak(programs, [{ text: voice.preview, speaker: voice.speaker, target }])
  })
}

function voiceCatalog({ service: { objects } }: Call): TtsVoiceCatalog {
  const voices = VOICES.map(({ id, name, scenes, languages }): TtsVoice => {
    const [scene = 0] = scenes
    return {
      voiceId: id,
      voiceName: name,
      previewUrl: objects.address(`shared/voices/${id}.mp3`),
      scene,
      sceneName: sceneName(scene),
      scenes,
      sceneNames: scenes.map(sceneName),
      languages,
    }
  })
  const present = new Set(VOICES.flatMap(({ scenes }) => scenes))
  const scenes = [...present].sort((a, b) => a - b).map((scene) => ({ scene, sceneName: sceneName(scene) }))
  return { voices, scenes }
}

/** Nothing for a voice that is unknown, a stranger's or not ready. */
async function speakerOf({ state, objects, programs }: Service, speech: Speech): Promise<Speaker | undefined> {
  const { voiceId, userVoiceId, sampleKey, enterpriseId } = speech
  if (userVoiceId) {
    const voice = state.voices.get(userVoiceId)
    return voice?.enterpriseId === enterpriseId ? voice.speaker : undefined
  }
  if (!sampleKey) return voiceOf(voiceId)?.speaker
  const sample = objects.isOfTeam({ enterpriseId, userId: 0 }, sampleKey) && (await objects.open(sampleKey))
  return sample ? speakerLike(programs, sample.file) : undefined
}

interface Work {
  speech: Speech
  text: string
  speaker: Speaker
  target: string
}

async function prepare(service: Service, speeches: Speech[]): Promise<Work[]> {
  const work: Work[] = []
  for (const speech of speeches) {
    const speaker = await speakerOf(service, speech).catch(() => undefined)
    const { text } = speech
    if (speaker && text) work.push({ speech, text, speaker, target: `${await service.objects.draft()}.mp3` })
    else service.state.speeches.update(speech, { status: 2 })
  }
  return work
}

async function synthesise(service: Service, work: Work[]): Promise<void> {
  const { state, objects, programs, log } = service
  try {
    await speak(programs, work)
    for (const { speech, target } of work) {
      const audioKey = objects.newKey(speech, 'mp3', 'speech')
      await objects.keep(target, audioKey)
      state.speeches.update(speech, { status: 1, audioKey })
    }
  } catch (failure) {
    // One sentence that can't be spoken must not take the others along.
    if (work.length > 1) for (const single of work) await synthesise(service, [single])
    else for (const { speech } of work) state.speeches.update(speech, { status: 2 })
    log(`Speech failed: ${failure}`)
  }
}

function start(service: Service, speeches: Speech[]): void {
  for (let first = 0; first < speeches.length; first += GROUP)
    service.later(0, async () => {
      const work = await prepare(service, speeches.slice(first, first + GROUP))
      if (work.length) await synthesise(service, work)
    })
}

/** Goes on with what a restart interrupted, and drops audio that nobody keeps. */
export function resumeSpeech(service: Service): void {
  const { speeches } = service.state
  start(
    service,
    speeches.where(({ status }) => status === 0),
  )
  const limit = new Date(Date.now() - KEPT_DAYS.preview * DAY_MS).toISOString()
  const stale = speeches.where(({ persist, createTime }) => !persist && createTime < limit)
  speeches.remove(stale)
  service.later(0, () => service.objects.remove(stale.map(({ audioKey }) => audioKey)))
}

function submit({ service, input, me }: Call): void {
  const { speeches } = service.state
  const items = input.records('items')
  if (!items.length) throw badArgument('配音列表不能为空')
  const known = new Set(
    speeches.where((speech) => speech.enterpriseId === me.enterpriseId).map((speech) => speech.clientUuid),
  )
  const added = items.flatMap((item) => {
    const clientUuid = item.required('clientUuid').toLowerCase()
    if (known.has(clientUuid)) return []
    known.add(clientUuid)
    return speeches.add({
      ...me,
      clientUuid,
      text: item.text('text'),
      voiceId: item.number('voiceId') ?? 0,
      userVoiceId: item.number('userVoiceId') ?? 0,
      sampleKey: item.text('ossKey'),
      status: 0,
      audioKey: '',
      persist: input.flag('persist') === true,
      createTime: new Date().toISOString(),
    })
  })
  start(service, added)
}

async function query({ service, input, me }: Call): Promise<{ items: TtsBatchItem[] }> {
  const asked = new Set(input.texts('clientUuids').map((uuid) => uuid.toLowerCase()))
  const found = service.state.speeches.where(
    ({ enterpriseId, clientUuid }) => enterpriseId === me.enterpriseId && asked.has(clientUuid),
  )
  await service.settled(() => found.every(({ status }) => status !== 0))
  const items = found.map((speech) => ({
    clientUuid: speech.clientUuid,
    ttsId: speech.id,
    voiceId: speech.voiceId,
    userVoiceId: speech.userVoiceId,
    sourceText: speech.text,
    ttsStatus: speech.status,
    audioUrl: speech.audioKey && service.objects.address(speech.audioKey),
    audioExpireTime: new Date(Date.now() + KEPT_DAYS[speech.persist ? 'project' : 'preview'] * DAY_MS).toISOString(),
  }))
  return { items }
}

export const tts: Family = {
  'GET /api/remix/tts/voices': members(voiceCatalog),
  'POST /api/remix/tts/batch': members(submit),
  'POST /api/remix/tts/batch/query': members(query),
}
