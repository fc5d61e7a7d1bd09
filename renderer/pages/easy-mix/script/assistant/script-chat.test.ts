/*
 * Plays conversations through from the question to the typed answer and the history, then the jobs
 * that produce table rows. The service and sessionStorage are replaced by versions in memory, so a
 * test can read what was stored and decide when an answer comes. Time is faked: typing, polling
 * and waiting move on only when a test advances the clock. A question goes through ask, which
 * leaves the test to settle its answer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AiChatHistoryEntry, AiTemplateRow, TaskShot } from '../../../../../common/records/remix'
import { readChatRewriteForm, rewriteShotsInChat } from './rewrite-in-chat'
import { openScriptChat, type ScriptChat, showScriptChat } from './script-chat'
import { runAiTemplateJobs } from './template-job'

const KEY = 'lumivast:script-ai-chat:'
const stored = new Map<string, string>()
let history: AiChatHistoryEntry[]
let taskId = 0
const remix = {
  listAiChatHistory: vi.fn(async () => history),
  saveAiChatHistory: vi.fn(async ({ request }: { request: AiChatHistoryEntry }) => {
    // A known id replaces its entry and a request without one gets the next number, so one grown
    // entry can be told from two.
    const id = request.id ?? history.length + 1
    history = [...history.filter((entry) => entry.id !== id), { ...request, id }]
  }),
  submitAiTemplateJob: vi.fn(async (_job: { request: { shotCount: number } }) => 'job'),
  generateAiTemplate: vi.fn(async () => [] as AiTemplateRow[]),
  getAiTemplateJob: vi.fn(),
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  stored.clear()
  history = []
  // A conversation is found again by its task id, so a new id for each test keeps it from seeing
  // that of another.
  taskId++
  vi.stubGlobal('window', { remix })
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
    removeItem: (key: string) => void stored.delete(key),
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const textsOf = (chat: ScriptChat) => chat.state.messages.map(({ text }) => text)
const historyTexts = () =>
  history.map(({ messagesJson }) => (JSON.parse(messagesJson) as { text: string }[]).map(({ text }) => text))

/** An answer that comes when the test says so. */
function ask(chat: ScriptChat, question: string) {
  // Both are replaced before ask goes on, as a promise runs its executor at once.
  let resolve = (_answer: string) => {}
  let reject = (_failure: Error) => {}
  const answer = new Promise<string>((...settle) => {
    ;[resolve, reject] = settle
  })
  const ended = chat.run(
    question,
    (reason) => `failed: ${reason}`,
    async (signal) => chat.typeOutText(await answer, signal),
  )
  return { resolve, reject, ended }
}

test('an answer is typed, stored and kept in one entry of the history', async () => {
  const chat = openScriptChat(taskId)
  for (const question of ['one', 'two']) {
    const { resolve } = ask(chat, question)
    expect(chat.state).toMatchObject({ thinking: true, streaming: false })
    resolve(`answer ${question}`)
    await vi.advanceTimersByTimeAsync(500)
  }
  expect(chat.state).toMatchObject({ thinking: false, streaming: false })
  // The second save recognises the first conversation as its beginning and extends that entry, so
  // all four texts stand in one.
  expect(historyTexts()).toEqual([['one', 'answer one', 'two', 'answer two']])
  expect(JSON.parse(stored.get(KEY + taskId) ?? '')).toHaveLength(4)
  expect(history[0]?.title).toBe('one')
})

test('what comes after a cancel is dropped, also a failure', async () => {
  const chat = openScriptChat(taskId)
  const late = ask(chat, 'one')
  chat.cancel()
  // The answer and, further down, the error both arrive after their cancel, so only the two
  // questions remain.
  late.resolve('late')
  const failed = ask(chat, 'two')
  chat.cancel()
  failed.reject(new Error('late'))
  await vi.advanceTimersByTimeAsync(500)
  expect(textsOf(chat)).toEqual(['one', 'two'])
  const heard = ask(chat, 'three')
  // This one is not cancelled, so the callback given to run turns the error into a message.
  heard.reject(new Error('offline'))
  await heard.ended
  expect(textsOf(chat).at(-1)).toBe('failed: offline')
})

test('a panel that comes back finds its conversation and the answer that went on', async () => {
  const { resolve } = ask(openScriptChat(taskId), 'one')
  // Opened before the answer came, and still it receives it, although the question was put through
  // the first handle.
  const again = openScriptChat(taskId)
  resolve('answer')
  await vi.advanceTimersByTimeAsync(500)
  expect(textsOf(again)).toEqual(['one', 'answer'])
})

test('power fails while an answer is being typed: all of it is there', async () => {
  const chat = openScriptChat(taskId)
  const { resolve } = ask(chat, 'one')
  resolve('a very long answer')
  await vi.advanceTimersByTimeAsync(20)
  // After 20 ms three characters are on screen, while save below already writes the whole answer
  // to the history and to the window's storage.
  expect(textsOf(chat)).toEqual(['one', 'a v'])
  await chat.save()
  expect(historyTexts()).toEqual([['one', 'a very long answer']])
  expect(stored.get(KEY + taskId)).toContain('a very long answer')
  chat.cancel()
  // The cancel takes the part that was not typed yet out of the window's storage again.
  expect(stored.get(KEY + taskId)).not.toContain('long')
})

test('an answer never lands in another conversation, but in the history of its own', async () => {
  const first = openScriptChat(taskId)
  const { resolve } = ask(first, 'one')
  // The empty conversation takes the place of the first while that one's answer is still due. The
  // answer may then go only to the history.
  const second = showScriptChat(taskId, [])
  resolve('answer')
  await vi.advanceTimersByTimeAsync(500)
  expect([textsOf(second), stored.get(KEY + taskId)]).toEqual([[], '[]'])
  expect(historyTexts()).toEqual([['one', 'answer']])

  // The tab of the task is closed, and opened again.
  const closed = ask(second, 'two')
  // A missing key is how hasStoredChat recognises a closed tab.
  stored.delete(KEY + taskId)
  closed.resolve('answer')
  await vi.advanceTimersByTimeAsync(500)
  expect(textsOf(openScriptChat(taskId))).toEqual([])
  expect(historyTexts()).toContainEqual(['two', 'answer'])
})

test('many shots are rewritten in turns of thirty, each row for its shot', async () => {
  const shots = Array.from(
    { length: 65 },
    (_, index) => ({ shotId: `s${index}`, sort: index + 1, rewriteTexts: [`line ${index}`] }) as TaskShot,
  )
  remix.getAiTemplateJob.mockImplementation(async () => {
    // Answers for the request submitted last, so the jobs have to run one after the other.
    // Submitted together, all three would get five rows.
    const { request } = remix.submitAiTemplateJob.mock.lastCall?.[0] ?? { request: { shotCount: 0 } }
    const data = Array.from({ length: request.shotCount }, () => ({ scriptNo: 1, lines: ['a\nb', 'c'], sceneDesc: '' }))
    return { status: 'SUCCESS', data }
  })
  const ids = shots.map(({ shotId }) => shotId)
  const rewriteForm = { productName: 'P', productIntro: 'I' }
  // No chosen ids stand for all 65 shots.
  const filled = readChatRewriteForm({ rewriteForm, selectedIds: [] }, ids)
  const written = rewriteShotsInChat(taskId, filled, shots, new AbortController().signal)
  await vi.advanceTimersByTimeAsync(10_000)
  const rows = await written
  expect(remix.submitAiTemplateJob.mock.calls.map(([{ request }]) => request.shotCount)).toEqual([30, 30, 5])
  expect(rows.map(({ shotId }) => shotId)).toEqual(ids)
  // The service numbers each row 1, so the 65 comes from counting on over the batches. The line
  // break in the first line is gone, and c is dropped because the missing count ends up as one.
  expect(rows.at(-1)).toMatchObject({ scriptNo: 65, lines: ['ab'], shotName: '分镜65' })
})

test('rows that were ordered are waited for and taken up again, and ordered once', async () => {
  const row: AiTemplateRow = { scriptNo: 1, lines: ['a'], sceneDesc: '' }
  const ask = async () => {
    const asked = runAiTemplateJobs(taskId, [{ shotCount: 1 }, { shotCount: 1 }], new AbortController().signal)
    // Caught before the clock moves, or the rejection would go unhandled while the timers run.
    const ended = asked.catch((failure: Error) => failure.message)
    await vi.advanceTimersByTimeAsync(200_000)
    return ended
  }
  // A timeout leaves open whether the job was ordered, so the rows must not be generated directly
  // as well.
  remix.submitAiTemplateJob.mockRejectedValueOnce(new Error('请求超时，请稍后重试'))
  expect(await ask()).toBe('请求超时，请稍后重试')
  expect(remix.generateAiTemplate).not.toHaveBeenCalled()

  remix.submitAiTemplateJob.mockClear()
  remix.submitAiTemplateJob.mockResolvedValueOnce('first').mockResolvedValueOnce('second')
  let isLate = true
  remix.getAiTemplateJob.mockImplementation(async (job) =>
    job === 'second' && isLate ? { status: 'RUNNING' } : { status: 'SUCCESS', data: [{ ...row, sceneDesc: job }] },
  )
  // This one failure hits the first poll and must not end the wait. The timeout expected next
  // comes from the second job, which is still RUNNING.
  remix.getAiTemplateJob.mockRejectedValueOnce(new Error('网络波动，请稍后再试'))
  expect(await ask()).toBe('AI 生成超时，请稍后重试')
  isLate = false
  expect(await ask()).toMatchObject([[{ sceneDesc: 'first' }], [{ sceneDesc: 'second' }]])
  // Two requests over two attempts make two submits, so the later attempt took up the jobs of the
  // earlier one.
  expect(remix.submitAiTemplateJob).toHaveBeenCalledTimes(2)

  // This refusal leads to direct generation for the first request, while the second goes through a
  // job as usual.
  remix.submitAiTemplateJob.mockRejectedValueOnce(new Error('队列不可用'))
  remix.generateAiTemplate.mockResolvedValueOnce([row])
  expect(await ask()).toMatchObject([[row], [{ sceneDesc: 'job' }]])

  // A job that the service has lost is not waited for again and again.
  remix.submitAiTemplateJob.mockClear()
  remix.getAiTemplateJob.mockResolvedValue({ status: 'RUNNING' })
  for (let attempt = 0; attempt < 6; attempt++) expect(await ask()).toBe('AI 生成超时，请稍后重试')
  // The first job never ends, so the second request is not reached. Two submits over six attempts
  // therefore mean that the first request was ordered once and later once more.
  expect(remix.submitAiTemplateJob).toHaveBeenCalledTimes(2)
})
