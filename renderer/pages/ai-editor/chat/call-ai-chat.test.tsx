/*
 * Checks the way without a bridge: the question is posted to the parent window, and the test
 * answers with message events of its own. Fake timers let the two minutes of waiting pass at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { callAiChat } from './call-ai-chat'

const REQUEST = { userText: '短一点', shots: [], history: [] }
const REPLY = { content: '好的', shots: [], n: 0 }
const post = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(window.parent, 'postMessage').mockImplementation(post)
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** As the page around this one answers. */
const answer = (fields: object, source: Window = window.parent) =>
  window.dispatchEvent(new MessageEvent('message', { source, data: { type: 'ai-chat-reply', ...fields } }))
const idOfLast = () => post.mock.lastCall?.[0].id

test('without a bridge the page around answers, by the id of the question', async () => {
  const asked = callAiChat(REQUEST)
  const id = idOfLast()
  expect(post.mock.lastCall?.[0]).toEqual({ type: 'ai-chat', id, payload: REQUEST })
  answer({ id: 'another', ok: false, error: '别人的' })
  // The id is right but the message comes from another window, so it must not settle the question.
  answer({ id, ok: false, error: '不是它说的' }, window)
  answer({ id, ok: true, payload: REPLY })
  expect(await asked).toEqual(REPLY)

  const refused = callAiChat(REQUEST)
  // A refusal without a text of its own gets the general message.
  answer({ id: idOfLast(), ok: false })
  await expect(refused).rejects.toThrow('AI 助手调用失败')

  const unheard = callAiChat(REQUEST)
  vi.advanceTimersByTime(120_000)
  await expect(unheard).rejects.toThrow('AI 助手响应超时（请确认已通过测试客户端打开）')
})
