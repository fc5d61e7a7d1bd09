import type { UserVoice } from '../common/records/voice'
import { badArgument, missing, notNow } from './base/refusal'
import { type Call, type Family, members } from './base/routes'
import type { Service } from './base/service'
import type { ClonedVoice } from './base/state'
import { speak, speakerLike } from './studio/speech'

const PREVIEW_TEXT = '你好，很高兴认识你，这就是我的声音。'
const LONGEST_PREVIEW = 2000
const CLONING_SECONDS = 3
const STATUS_LABELS = ['克隆中', '已完成', '克隆失败']

const toVoice = ({ objects }: Service, voice: ClonedVoice): UserVoice => ({
  id: voice.id,
  name: voice.name,
  status: voice.status,
  statusLabel: STATUS_LABELS[voice.status],
  failReason: voice.failReason,
  previewText: voice.previewText,
  previewTtsStatus: voice.previewStatus,
  previewAudioUrl: voice.previewKey && objects.address(voice.previewKey),
  createTime: voice.createTime,
  updateTime: voice.updateTime,
})

async function speakPreview(
  { state, store, objects, programs }: Service,
  voice: ClonedVoice,
  text: string,
): Promise<void> {
  if (!voice.speaker) throw notNow('音色还在克隆中，请稍后再试')
  const key = objects.newKey({ enterpriseId: voice.enterpriseId, userId: 0 }, 'mp3', 'voices')
  const target = `${await objects.draft()}.mp3`
  await speak(programs, [{ text, speaker: voice.speaker, target }])
  await objects.keep(target, key)
  const { previewKey } = voice
  const updateTime = new Date().toISOString()
  state.voices.update(voice, { previewKey: key, previewText: text, previewStatus: 1, updateTime })
  if (await store.flush()) await objects.remove([previewKey])
}

/** There is no cloning here: a synthetic voice is chosen that is pitched like the sample. */
function clone(service: Service, voice: ClonedVoice): void {
  const { state, objects, programs } = service
  service.later(CLONING_SECONDS, async () => {
    try {
      const speaker = await speakerLike(programs, objects.file(voice.sampleKey) ?? '')
      state.voices.update(voice, { speaker })
      await speakPreview(service, voice, PREVIEW_TEXT)
      state.voices.update(voice, { status: 1 })
    } catch (failure) {
      service.log(`Voice ${voice.id} could not be made: ${failure}`)
      state.voices.update(voice, { status: 2, failReason: '参考音无法识别，请更换后重试' })
    }
  })
}

export function resumeCloning(service: Service): void {
  for (const voice of service.state.voices.where(({ status }) => status === 0)) clone(service, voice)
}

function ownVoice({ service, input, user }: Call): ClonedVoice {
  const voice = service.state.voices.get(input.id('id'))
  if (voice?.enterpriseId !== user.enterpriseId) throw missing('音色不存在')
  return voice
}

export const userVoice: Family = {
  'GET /api/user-voice/list': members(({ service, input, user }) => {
    const keyword = input.text('keyword').toLowerCase()
    const voices = service.state.voices
      .where(({ enterpriseId, name }) => enterpriseId === user.enterpriseId && name.toLowerCase().includes(keyword))
      .sort((a, b) => b.id - a.id)
    return { voices: voices.map((voice) => toVoice(service, voice)), defaultPreviewText: PREVIEW_TEXT }
  }),

  'POST /api/user-voice/upload/credential': members(({ service: { objects }, input, me }) => ({
    method: 'PUT',
    ...objects.credential(objects.newKey(me, input.text('ext'), 'voices')),
  })),

  'POST /api/user-voice': members(async ({ service, input, me }) => {
    const sampleKey = input.text('ossKey')
    if (!service.objects.isOwn(me, sampleKey)) throw badArgument('上传凭证无效')
    if (!(await service.objects.open(sampleKey))) throw missing('参考音不存在，请重新上传')
    service.objects.endUpload(sampleKey)
    const now = new Date().toISOString()
    const voice = service.state.voices.add({
      enterpriseId: me.enterpriseId,
      name: input.required('name', '请填写声音名称').slice(0, 20),
      sampleKey,
      status: 0,
      failReason: '',
      previewText: PREVIEW_TEXT,
      previewStatus: 0,
      previewKey: '',
      createTime: now,
      updateTime: now,
    })
    clone(service, voice)
    return { voice: toVoice(service, voice) }
  }),

  'POST /api/user-voice/:id/preview': members(async (call) => {
    const voice = ownVoice(call)
    await speakPreview(call.service, voice, call.input.text('text').slice(0, LONGEST_PREVIEW) || PREVIEW_TEXT)
    return { voice: toVoice(call.service, voice) }
  }),

  'DELETE /api/user-voice/:id': members(async (call) => {
    const voice = ownVoice(call)
    call.service.state.voices.remove([voice])
    await call.service.store.flush()
    await call.service.objects.remove([voice.sampleKey, voice.previewKey])
  }),
}
