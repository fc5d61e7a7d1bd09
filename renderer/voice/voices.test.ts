import { expect, test } from 'vitest'
import type { TtsVoice } from '../../common/records/voice'
import { isUserVoicePending, listUserVoices, userVoiceStatusLabel } from './user-voices'
import { buildVoiceSceneTabs, filterVoices, voiceMetaLabel, voiceSceneLabel } from './voice-scenes'

const voice = (fields: Partial<TtsVoice>): TtsVoice => ({
  ...{ voiceId: 1, voiceName: '', scene: 0, sceneName: '' },
  ...fields,
})

test('scenes that have voices get a tab', () => {
  const voices = [voice({ scene: 6 }), voice({ scenes: [1, 12] }), voice({ scene: 3 }), voice({ scene: 0 })]
  const labels = (scenes: { scene: number; sceneName: string }[], preferredSceneCode?: number) =>
    buildVoiceSceneTabs(scenes, voices, { preferredSceneCode }).map(({ label }) => label)
  expect(labels([], 6)).toEqual(['全部', '短视频配音', '社交陪伴', '客服', '场景12'])
  expect(labels([{ scene: 12, sceneName: '游戏' }], 2)).toEqual(['全部', '社交陪伴', '客服', '短视频配音', '游戏'])
})

test.each([
  [{ scenes: [3, 5] }, undefined, '客服、有声书', '中文 · 客服、有声书'],
  [{ scenes: [3, 5] }, 5, '有声书', '中文 · 有声书'],
  [{ scenes: [3, 5] }, 7, '直播带货', '中文 · 直播带货'],
  [{ sceneNames: ['甲', '乙', '丙'], languages: ['英语', '', '日语'] }, null, '甲、乙等3类', '英语·日语 · 甲、乙等3类'],
  [{ scene: 4, sceneName: '助手' }, 4, '助手', '中文'],
  [{}, undefined, '未分类', '中文 · 未分类'],
] as const)('a voice with %o is labelled for scene %s', (fields, code, scene, meta) => {
  const labelled = voice(fields as Partial<TtsVoice>)
  expect([voiceSceneLabel(labelled, code), voiceMetaLabel(labelled, code)]).toEqual([scene, meta])
})

test('voices are found by name, language and scene', () => {
  const voices = [voice({ voiceName: 'Luna', scene: 3 }), voice({ languages: ['粤语'], scene: 9 })]
  const found = (query: string, sceneCode?: number | null) =>
    filterVoices(voices, { query, sceneCode }).map((match) => voices.indexOf(match))
  expect([found(' lUNA '), found('粤语'), found('方言', null), found('', 3), found('粤', 3)]).toEqual([
    ...[[0], [1], [1], [0], []],
  ])
})

test.each([
  [{ status: 2, previewTtsStatus: 0 }, '克隆失败', false],
  [{ status: 0 }, '配音中', true],
  [{ status: 1, previewTtsStatus: 0 }, '配音中', true],
  [{ status: 1, previewTtsStatus: 2 }, '试听失败', false],
  [{ status: 1, previewTtsStatus: 1 }, '', false],
] as const)('a cloned voice with %o says "%s"', (status, label, pending) => {
  expect([userVoiceStatusLabel(status), isUserVoicePending(status)]).toEqual([label, pending])
})

test('an old client says that it has no cloned voices', async () => {
  Object.assign(globalThis, { window: {} })
  await expect(listUserVoices()).rejects.toThrow('当前客户端版本不支持声音克隆')
  Reflect.deleteProperty(globalThis, 'window')
})
