import { beforeEach, expect, test } from 'vitest'
import { type AiFilmDraft, readAiFilmDraft, writeAiFilmDraft } from './form-draft'

const KEY = 'lumivast:ai-film:draft:v1'
const store = (draft: object) => localStorage.setItem(KEY, JSON.stringify(draft))
beforeEach(() => localStorage.clear())

test('a draft that can be read only in part gives what it has', () => {
  const picture = { id: '12.7', name: '杯子', url: 5 }
  store({
    version: 1,
    audio: 'no',
    products: [picture, { id: 0 }, 'x'],
    persons: {},
    userVoice: { id: 0 },
    voiceVolume: '80',
    sourceDraft: { name: 'a', durationSec: '9', originId: 3.5, segmentIds: [4, -1, 'x'] },
  })
  expect(readAiFilmDraft(1)).toMatchObject({
    ...{ prompt: '', ratio: 'adaptive', audio: true, persons: [], userVoice: null, voiceVolume: 50 },
    products: [{ id: 12, name: '杯子', url: '', durationSec: 0 }],
    sourceDraft: { name: 'a', durationSec: 9, originId: 3, segmentIds: [4] },
  })
})

test.each([['{'], [JSON.stringify({ version: 2 })], ['null']])('%s is no draft', (text) => {
  localStorage.setItem(KEY, text)
  expect(readAiFilmDraft(1)).toBeUndefined()
})

test('nobody sees the draft of another account, and everybody finds their own again', () => {
  const draft = (prompt: string) => ({ version: 1, prompt }) as AiFilmDraft
  writeAiFilmDraft(draft('甲的提示'), 1)
  expect(readAiFilmDraft(2)).toBeUndefined()
  writeAiFilmDraft(draft('乙的提示'), 2)
  expect(readAiFilmDraft(1)?.prompt).toBe('甲的提示')
  writeAiFilmDraft(draft('甲又来了'), 1)
  expect([1, 2].map((userId) => readAiFilmDraft(userId)?.prompt)).toEqual(['甲又来了', '乙的提示'])
})
