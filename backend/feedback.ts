import { randomUUID } from 'node:crypto'
import { badArgument } from './base/refusal'
import { everyone, type Family, members } from './base/routes'

export const feedback: Family = {
  'POST /api/feedback/upload/credential': members(({ service: { objects }, input, me }) => {
    const folder = `feedback/${randomUUID()}`
    const place = (extension: string, name: string) => objects.credential(objects.newKey(me, extension, folder, name))
    const log = place('log', 'app')
    return {
      prefix: log.objectKey.slice(0, -'app.log'.length),
      method: 'PUT',
      log,
      images: input.records('images').map((image, index) => place(image.text('ext'), String(index + 1))),
    }
  }),

  'POST /api/feedback': members(({ service, input, me }) => {
    const ossKey = input.text('ossKey')
    if (ossKey && !ossKey.startsWith(`${me.enterpriseId}/${me.userId}/feedback/`)) throw badArgument()
    const content = input.required('content', '请填写问题描述')
    const report = service.state.feedback.add({ ...me, content, ossKey, createTime: new Date().toISOString() })
    return { id: report.id }
  }),
}

export const releases: Family = {
  'GET /api/app/version': everyone(() => ({ content: ['修复若干BUG'] })),
}
