import { readFileSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import type { AiChatReply, AiChatRequest, SmartParseResult } from '../../common/records/remix'
import { openTestApplication } from '../testing/test-application'
import { registerAiChatIpc } from './chat/ai-chat-ipc'
import { registerSmartParseIpc } from './smart-parse-ipc'
import { openModelService, TEST_KEY } from './testing/model-service'
import { smallFilm } from './testing/small-film'

const { desktop } = await openTestApplication()
const folder = desktop.folders.userData
vi.spyOn(process, 'cwd').mockReturnValue(folder)
const models = await openModelService(folder)
const secretsFile = path.join(folder, 'local-secrets.json')
registerAiChatIpc()
registerSmartParseIpc()

beforeEach(() => {
  models.questions.length = 0
})
afterAll(() => {
  vi.restoreAllMocks()
  models.close()
})

const shots = ['分镜1', '分镜2', '分镜3', '分镜12'].map((name) => ({
  name,
  talk: `${name}的口播，新品上市`,
  sceneDesc: '',
}))
const ask = (request: Partial<AiChatRequest>) =>
  desktop.invoke('ai:chat', { userText: '', shots: [], history: [], ...request }) as Promise<AiChatReply>
const textOf = ({ messages }: { messages: { content: unknown }[] }) => messages.map(({ content }) => content).join('\n')

test('a plain question goes to the model with the last six entries', async () => {
  models.answer = () => ' 好的 '
  const history = Array.from({ length: 8 }, (_, index) => ({
    role: index % 2 ? 'assistant' : 'system',
    content: `第${index}`,
  }))
  expect(await ask({ userText: ' 你好 ', shots, history })).toEqual({ content: '好的', shots: [], n: 0 })
  const { model, messages } = models.questions[0] ?? { messages: [] }
  expect(model).toBe('writer')
  expect(messages.slice(1).map(({ role, content }) => `${role} ${content}`)).toEqual([
    ...['user 第2', 'assistant 第3', 'user 第4', 'assistant 第5', 'user 第6', 'assistant 第7', 'user 你好'],
  ])
})

test('shots are rewritten three at a time, whatever form the model answers in', async () => {
  let spoiled = 0
  models.answer = (question) => {
    const asked = shots.filter(({ talk }) => textOf(question).includes(talk))
    // The last batch never gets the form right, yet writes readable lists.
    if (asked.length === 1) return `好的！\n**分镜12**\n1. 甲\n2、乙\n3) 丙`
    if (!spoiled++) return '{"shots": []}'
    const written = asked.map(({ name }) => ({ name, lines: [`1. ${name}甲`, `${name}乙`, '多余'] }))
    return `\`\`\`json\n${JSON.stringify({ shots: written })}\n\`\`\``
  }
  const reply = await ask({ userText: '帮我写仿写[2]条', shots, history: [{ role: 'user', content: '轻松一点' }] })
  expect(reply).toMatchObject({ n: 2, content: expect.stringContaining('分镜12') })
  expect(reply.shots).toHaveLength(4)
  expect(reply.shots[0]).toEqual({
    ...{ shotName: '分镜1', shotIndex: 1, lines: ['1. 分镜1甲', '2. 分镜1乙'] },
    sceneDesc: '根据口播「分镜1的口播，新品上市」设计贴合画面',
  })
  expect(reply.shots[3]).toMatchObject({ shotIndex: 12, lines: ['1. 甲', '2. 乙'] })

  models.answer = () => '我不会'
  await expect(ask({ userText: '写3条', shots })).rejects.toThrow(
    /AI 仿写第 [12] 批输出格式校验失败（不是约定的 JSON），且无法降级解析/,
  )
})

test('refusals, and failures that keep the key to themselves', async () => {
  await expect(ask({ userText: ' ' })).rejects.toThrow('请输入仿写要求')
  await expect(ask({ userText: '仿写' })).rejects.toThrow('请至少选择一个参与仿写的分镜')
  await expect(ask({ userText: '你好', shots: [{ name: '分镜1', talk: '违规测试' }] })).rejects.toThrow('违规')
  expect(models.questions.map(textOf).join()).not.toContain('违规测试')
  models.answer = () => 403
  const refused = await ask({ userText: '你好' }).catch(String)
  expect(refused).toContain('LLM HTTP 403：refused Bearer ***')

  const secrets = readFileSync(secretsFile, 'utf8')
  writeFileSync(secretsFile, '{"llm": {"apiKey": "sk-very-secret"}}')
  await expect(ask({ userText: '你好' })).rejects.toThrow('local-secrets.json 缺少 llm 配置（baseUrl/apiKey/model）')
  writeFileSync(secretsFile, `{"llm": "${TEST_KEY}`)
  expect(await ask({ userText: '你好' }).catch(String)).not.toContain(TEST_KEY)
  rmSync(secretsFile)
  await expect(ask({ userText: '你好' })).rejects.toThrow('local-secrets.json 不存在（appPath/cwd 均未找到）')
  writeFileSync(secretsFile, secrets)
})

interface Parsed {
  ok: boolean
  data: SmartParseResult
  error: { msg: string }
}
const parse = (request: object) => desktop.invoke('smart-parse:run', request) as Promise<Parsed>

test('the speech of a local video becomes sentences and script shots', async () => {
  const file = await smallFilm('口播.mp4')
  models.answer = ({ model }) => (model === 'listener' ? '大家好！今天新品上市。快来看看吧' : '分镜：[1, 2]')
  const { data } = await parse({ localFile: file })
  expect(data.meta).toMatchObject({ platform: 'local', title: '口播' })
  const { fullText, textSegments, semanticSegments, resultFile, source } = data.pipeline
  expect(source).toMatchObject({ filePath: file, fileName: '口播.mp4', durationSec: expect.closeTo(2, 1) })
  expect(fullText).toBe('大家好！今天新品上市。快来看看吧')
  expect(textSegments?.map(({ text }) => text)).toEqual(['大家好！', '今天新品上市。', '快来看看吧'])
  expect(textSegments?.[0]).toMatchObject({ index: 0, startMs: 0, endMs: 500 })
  expect(semanticSegments?.map(({ text }) => text)).toEqual(['大家好！今天新品上市。', '快来看看吧'])
  expect(semanticSegments?.at(-1)?.endMs).toBe(textSegments?.at(-1)?.endMs)
  expect(resultFile).toBe(path.resolve('output/pipeline/口播/pipeline-result.json'))
  expect(readFileSync(resultFile ?? '', 'utf8')).not.toContain(TEST_KEY)
  expect(models.questions[0]?.messages[0]?.content).toContainEqual({
    type: 'input_audio',
    input_audio: { format: 'mp3', data: expect.any(String) },
  })

  // Sentences without a usable cut, and a video without sound.
  models.answer = ({ model }) => (model === 'listener' ? '一。二。三。' : '[0, 1]')
  expect((await parse({ localFile: file })).data.pipeline.semanticSegments).toEqual([])
  const silent = (await parse({ localFile: await smallFilm('silent.mp4', 1, { silent: true }) })).data.pipeline
  expect(silent).toMatchObject({ fullText: '', textSegments: [], semanticSegments: [] })
  expect((await parse({ localFile: '/missing.mp4' })).error.msg).toBe('无法读取视频')
  expect((await parse({ url: ' ' })).error.msg).toBe('请输入视频链接')
})
