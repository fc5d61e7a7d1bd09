import { afterEach, beforeAll, expect, test } from 'vitest'
import { SENT_TEXTS } from './en/sent-texts'
import { fromChinese, loadEnglishMessages, setCurrentLocale, translate } from './translate'

beforeAll(loadEnglishMessages)
afterEach(() => setCurrentLocale('zh-CN'))

test.each([
  ['任务不存在', 'The task no longer exists'],
  ['素材「海边（1）.mp4」已不存在', 'The material “海边（1）.mp4” no longer exists'],
  ['下载失败：文件不完整', 'Download failed: the file is incomplete'],
  ['视频解析失败：下载失败 HTTP 404', 'Failed to read the link: Download failed (HTTP 404)'],
  ['甲：乙.mp4：文件为空；丙.mp4：文件里没有音轨', '甲: 乙.mp4: The file is empty; 丙.mp4: The file has no sound'],
  ['客服、有声书', 'Customer service, Audiobook'],
  ['我的：新项目', '我的：新项目'],
  ['ENOENT', 'ENOENT'],
])('"%s" is told in English as "%s"', (chinese, english) => {
  expect(fromChinese(chinese)).toBe(chinese)
  setCurrentLocale('en-US')
  expect(fromChinese(chinese)).toBe(english)
})

test('what failed is turned within a message, and the name of a file is not', () => {
  setCurrentLocale('en-US')
  expect(translate('notification.toast.error', { name: '客服', reason: '文件为空' })).toBe(
    'Uploading 客服 failed: The file is empty',
  )
})

test('the English texts are written out, and fill in only what the Chinese ones hold', () => {
  const placeholders = (text: string): string[] => text.match(/\{\w+\}/g) ?? []
  const faulty = Object.entries(SENT_TEXTS).filter(
    ([chinese, english]) =>
      /\p{Script=Han}|[：；（）]/u.test(english) ||
      placeholders(english).some((placeholder) => !placeholders(chinese).includes(placeholder)),
  )
  expect(faulty).toEqual([])
})
