import { expect, test } from 'vitest'
import { parseExtractLinks } from './parse-extract-links'

test('a link is found in the words around it and loses the punctuation behind it', () => {
  const shared =
    '3.28 复制打开 https://v.example.com/a1/ 看看\r\n（见 http://v.example.com/b）。\n没有链接\n  \nhttps://c/d,1，复制本条信息，打开看看'
  expect(parseExtractLinks(shared)).toEqual(['https://v.example.com/a1/', 'http://v.example.com/b', 'https://c/d,1'])
  const many = Array.from({ length: 12 }, (_, number) => `https://v.example.com/${number}`)
  expect(parseExtractLinks(many.join('\n'))).toEqual(many.slice(0, 10))
})
