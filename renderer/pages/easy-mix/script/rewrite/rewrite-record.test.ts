import { expect, test } from 'vitest'
import type { RewriteRecord } from '../../../../../common/records/remix'
import { parseRewriteRemark, rewriteRecordSummary, rewriteRecordToDraft, rewriteStatusLabel } from './rewrite-record'

const record = (fields: Partial<RewriteRecord>): RewriteRecord => ({ rewriteId: 1, rewriteStatus: 2, ...fields })

test('old records are read from their remark', () => {
  const text = '根据产品名字"X"改写。我的产品介绍：\n\nY\n\n【其他要求】\nZ'
  expect(parseRewriteRemark(text)).toEqual({ productName: 'X', productIntro: 'Y', otherRequirements: 'Z' })
  expect(parseRewriteRemark(' {"productName": " P ", "productIntro": 5}')).toEqual({
    productName: 'P',
    productIntro: '5',
    otherRequirements: '',
  })
  expect(parseRewriteRemark('{"x":1}').productIntro).toBe('{"x":1}')
  expect(parseRewriteRemark()).toEqual({ productName: '', productIntro: '', otherRequirements: '' })
})

test('a record says what it was about, and can be asked for again', () => {
  expect(rewriteRecordSummary(record({ productName: 'A', productIntro: 'B' }))).toBe('A｜B')
  expect(rewriteRecordSummary(record({ productName: 'A' }))).toBe('A')
  expect(rewriteRecordSummary(record({}))).toBe('（无备注）')
  expect(rewriteRecordToDraft(record({}), ['a', 'b'])).toMatchObject({ count: 3, shotIds: ['a', 'b'] })
  const again = rewriteRecordToDraft(
    record({ rewriteCount: 2, otherRequirements: ' short ', selectedShotIds: ['b'] }),
    ['a', 'b'],
  )
  expect(again).toMatchObject({ count: 2, otherRequirements: 'short', shotIds: ['b'], productName: '' })
})

test('each end of a rewrite has its name', () => {
  expect([0, 1, 2, 3, 9].map(rewriteStatusLabel)).toEqual(['仿写中', '成功', '失败', '已取消', '未知'])
})
