import { expect, test } from 'vitest'
import type { TaskShot } from '../../../../common/records/remix'
import { railText } from '../compare/rail-text'
import { asrWordsInRange } from './asr-words'
import { buildScriptCharTimes, scriptOffsetToTimeMs } from './script-times'
import { planShotSplit, splitShotAtAnchor } from './split-shot'

const word = (text: string, begin: number, end: number) => ({ text, begin_time: begin, end_time: end })
const speech = {
  transcripts: [
    { sentences: [{ words: [word('今天', 1000, 1400), word('天气', 1500, 1900), word('很好', 2000, 2600)] }] },
  ],
}
const shot = (changes: Partial<TaskShot> = {}): TaskShot => ({
  shotId: 'a',
  shotName: '分镜1',
  sort: 1,
  sceneDesc: '窗边',
  startMs: 1000,
  endMs: 2600,
  suggestedDurationMs: 1600,
  scriptText: '今天天气很好',
  rewriteTexts: ['今天天气很好'],
  ...changes,
})
const plan = (anchorOffset: number, changes: Partial<Parameters<typeof planShotSplit>[0]> = {}) =>
  planShotSplit({
    scriptText: '今天天气很好',
    rewriteTexts: ['今天天气很好'],
    anchorOffset,
    shotStartMs: 1000,
    shotEndMs: 2600,
    asrJson: speech,
    ...changes,
  })

test('words are found in every shape of a result', () => {
  const words = [{ text: '好', punctuation: '。', startTime: '120.9', endTime: 100 }, { text: ' ' }, { text: '的' }]
  expect(asrWordsInRange({ result: { utterances: [{ words }] } }, 0, 1000)).toEqual([
    { text: '的', beginMs: 0, endMs: 1 },
    { text: '好。', beginMs: 120, endMs: 121 },
  ])
  expect(asrWordsInRange(JSON.stringify(speech), 0, 9999)).toEqual([])
  expect(asrWordsInRange(speech, 1400, 2000).map(({ text }) => text)).toEqual(['天气'])
})

test('a cut takes the end of the word before it, and moves to a word unless it is exact', () => {
  expect(plan(2)).toMatchObject({ valid: true, path: 'A', splitIdxForScript: 2, splitTimeMs: 1400 })
  expect(plan(3)).toMatchObject({ splitIdxForScript: 2, splitTimeMs: 1400 })
  expect(plan(3, { exactAnchor: true })).toMatchObject({ splitIdxForScript: 3, splitTimeMs: 1900 })
  const span = { asrJson: speech, shotStartMs: 1000, shotEndMs: 2600 }
  expect([3, 5, 6].map((offset) => scriptOffsetToTimeMs('今天的天气很好', offset, span))).toEqual([1900, 1900, 2600])
})

test('a shot becomes two, each with the words that are spoken in it', () => {
  const other = shot({ shotId: 'b', sort: 2, shotName: '分镜2' })
  const split = splitShotAtAnchor([shot(), other], 'a', 4, speech)
  if (!split.ok) throw new Error(split.reason)
  expect(split.shots).toMatchObject([
    { shotId: 'a', scriptText: '今天天气', rewriteTexts: ['今天天气'], endMs: 1900, sceneDesc: '窗边' },
    {
      scriptText: '很好',
      rewriteTexts: ['很好'],
      startMs: 1900,
      endMs: 2600,
      sceneDesc: '',
      shotName: '分镜2',
      sort: 2,
    },
    { shotId: 'b', sort: 3, shotName: '分镜3' },
  ])
  const rewritten = splitShotAtAnchor([shot({ rewriteTexts: ['今天外面的天气真的特别好'] })], 'a', 2, speech)
  expect(rewritten.ok && rewritten.shots.map(({ rewriteTexts }) => rewriteTexts[0])).toEqual([
    '今天外面',
    '的天气真的特别好',
  ])
})

test('refusals say why', () => {
  const reasonOf = (list: TaskShot[], id = 'a', asr: unknown = speech) => {
    const split = splitShotAtAnchor(list, id, 2, asr)
    return split.ok ? '' : split.reason
  }
  expect(reasonOf([shot()], 'x')).toBe('分镜不存在')
  expect(reasonOf([shot({ endMs: 1450 })])).toBe('ASR 词数不足，无法拆分')
  expect(reasonOf(Array.from({ length: 80 }, () => shot()))).toBe('分镜数量超过上限')
  expect(reasonOf([shot({ startMs: 1101 })])).toBe('分割后片段过短')
  expect(reasonOf([shot({ rewriteTexts: ['今天天气很好', '好。'] })])).toBe('分割后话术不能为空')
  expect(plan(1, { scriptText: '好' }).reason).toBe('请选择有效分割位置')
})

test('no cut falls inside a character', () => {
  const text = '好💙的'
  const { chars, offsets } = railText(text, buildScriptCharTimes(text, undefined, 0, 4000))
  expect(chars.map(({ char }) => char)).toEqual(['好', '💙', '的'])
  expect(offsets).toEqual([0, 1, 3, 4])
  const silent = {
    scriptText: text,
    rewriteTexts: [text, '💙💙💙'],
    asrJson: undefined,
    shotStartMs: 0,
    shotEndMs: 4000,
  }
  expect(plan(2, { ...silent, exactAnchor: true })).toMatchObject({ splitIdxForScript: 1 })
  const split = splitShotAtAnchor(
    [shot({ scriptText: '今💙天气', rewriteTexts: ['今💙天气', '💙💙💙💙'] })],
    'a',
    2,
    speech,
  )
  const halves = split.ok ? split.shots.flatMap(({ rewriteTexts }) => rewriteTexts) : [split.reason]
  expect(halves.join('|')).not.toMatch(/\p{Surrogate}/u)
})
