import { objects } from '../../../bridge/objects'
import { defaultError } from '../../../common/errors'
import { postJson, requestJson } from '../../core/backend-client'
import { handle } from '../../core/channels'
import { assertTexts } from '../../core/moderation'
import { REMIX_API } from '../paths'

const { remix } = objects

export function registerSpeech(): void {
  handle(remix.listTtsVoices, () => requestJson(REMIX_API.ttsVoices))
  handle(remix.ttsBatchCreate, async (_page, request) => {
    const items = request?.items ?? []
    if (!items.length) throw defaultError('配音列表不能为空')
    await assertTexts('remix.tts', [{ dataId: 'text', text: items.map(({ text }) => text).join('\n') }])
    return postJson(REMIX_API.ttsBatch, { persist: request.persist === 1 ? 1 : 0, items })
  })
  handle(remix.ttsBatchQuery, (_page, query) => {
    const clientUuids = Array.isArray(query) ? query : (query?.clientUuids ?? [])
    if (!clientUuids.length) throw defaultError('clientUuid 列表不能为空')
    return postJson(REMIX_API.ttsBatchQuery, { clientUuids })
  })
}
