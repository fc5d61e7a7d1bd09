import { afterEach, expect, test } from 'vitest'
import { loadEnglishMessages, setCurrentLocale } from '../../../i18n/translate'
import { findMentionQuery, toKeptPrompt, toShownPrompt } from './mention-query'
import { checkReplicatePrompt, cleanMergedPrompt } from './prompt-checks'

afterEach(() => setCurrentLocale('zh-CN'))

test('what the AI says about its text is taken out, the text itself stays', () => {
  const written =
    '最终提示词：\r\n图1中没有检测到任何文字\n将图1的杯子替换为图2\n\n\n\n\n无需进行文字替换。\n背景不变\n'
  expect(cleanMergedPrompt(written)).toBe('将图1的杯子替换为图2\n\n背景不变')
})

test.each([
  ['将图1中桌上的蛋糕替换为图2中的连衣裙', 'aiImage.warn.target'],
  ['保持构图。将图1中人物身上的外套替换为图2中的卫衣', undefined],
  ['将图1中的杯子替换为图2中的杯子；将图1中墙上的画替换为图3中的帽子', 'aiImage.warn.target'],
  ['将图1中的杯子替换为图N', 'aiImage.warn.placeholder'],
])('%s is warned of with %s', (prompt, key) => expect(checkReplicatePrompt(prompt)?.key).toBe(key))

test.each([
  ['换成@', '', 2],
  ['换成@图', '', 2],
  ['换成@图12', '12', 2],
  ['@1和@2', '2', 3],
])('after "%s" the pictures with "%s" in their number are offered', (text, digits, at) =>
  expect(findMentionQuery(text)).toEqual({ at, digits }),
)

test.each(['换成', 'a@b', '@ ', '@123', '@图1 '])('after "%s" nothing is offered', (text) =>
  expect(findMentionQuery(text)).toBeUndefined(),
)

test('an English text names the pictures in English, and is kept as the service reads it', async () => {
  await loadEnglishMessages()
  setCurrentLocale('en-US')
  expect(toShownPrompt('Put 图12 into 图1')).toBe('Put Image 12 into Image 1')
  expect(toKeptPrompt('Put Image 12 into Image 1')).toBe('Put 图12 into 图1')
})
