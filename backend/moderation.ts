import { badArgument } from './base/refusal'
import { type Family, members } from './base/routes'

const FORBIDDEN = '违规测试'
const MOST_TEXTS = 50
const REFUSED = { pass: false, message: '内容包含违规信息（色情/暴力/涉政等），请修改后重试' }

/** There is no judge here: one agreed phrase is refused, everything else passes. */
export const moderation: Family = {
  'POST /api/moderation/text': members(({ input }) => {
    const items = input.records('items')
    if (items.length > MOST_TEXTS) throw badArgument(`一次最多审核${MOST_TEXTS}条文本`)
    return items.map((item) => (item.text('text').includes(FORBIDDEN) ? REFUSED : { pass: true }))
  }),
  'POST /api/moderation/images': members(({ input }) => input.records('items').map(() => ({ pass: true }))),
}
