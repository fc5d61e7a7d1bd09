import { expect, test } from 'vitest'
import type { AccountInfo } from '../../common/records/account'
import { accountNeeds } from './account-state'
import { account, owner, session, sub } from './testing/records'

test.each<[need: string, owned: Partial<AccountInfo>, wechatBoundInSession?: boolean]>([
  ['needsWechatBind', { members: [owner({ wechatBound: false, phone: '' })], enterpriseName: '' }, true],
  ['needsPhoneBind', { members: [owner({ phone: ' ' })], enterpriseName: '' }],
  ['needsPhoneBind', { members: [owner({ phone: '', wechatBound: undefined })] }, true],
  ['needsPhoneBind', { members: [] }, true],
  ['needsEnterpriseName', { enterpriseName: '  ' }],
  ['', { members: [sub(1)], currentUserType: 2, enterpriseName: '' }],
  ['', {}],
])('an owner is held by one step at a time: %s', (need, owned, wechatBound) => {
  const needs = accountNeeds(session({ wechatBound }), account(owned))
  expect(Object.entries(needs).flatMap(([name, open]) => (open ? [name] : []))).toEqual(need ? [need] : [])
})
