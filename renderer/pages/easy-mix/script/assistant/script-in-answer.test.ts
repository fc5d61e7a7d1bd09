import { expect, test } from 'vitest'
import { answer } from '../../../../../backend/remix/copywriting'
import { scriptInAnswer } from './script-in-answer'

test('a script that was asked for comes as shots, in the language of the question', () => {
  const cases: [question: string, shots: number, isChinese: boolean][] = [
    ['生成 3 个分镜脚本', 3, true],
    ['写一条高转化的带货口播', 3, true],
    ['Write a script with 5 shots', 5, false],
    ['优化现有脚本节奏', 0, true],
    ['Improve the rhythm of my script', 0, false],
  ]
  for (const [question, shots, isChinese] of cases) {
    const text = answer(question)
    const rows = scriptInAnswer(text)
    expect([question, rows.length, /[一-龥]/.test(text)]).toEqual([question, shots, isChinese])
    for (const { lines, sceneDesc } of rows) expect([lines.length, sceneDesc.length > 5]).toEqual([1, true])
  }
})

test('decorations of a model are no part of the script', () => {
  const text =
    '好的：\n\n### 分镜 1：\n- **台词**：先别划走\n- **画面：** 主播\n\n**分镜2**\n台词: 喜欢就带走\n就这些。'
  expect(scriptInAnswer(text)).toEqual([
    { scriptNo: 1, lines: ['先别划走'], sceneDesc: '主播' },
    { scriptNo: 2, lines: ['喜欢就带走'], sceneDesc: '' },
  ])
})
