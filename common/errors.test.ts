import { expect, test } from 'vitest'
import {
  ApiError,
  CancelledError,
  isCancellation,
  isInfrastructureErrorMessage,
  stripIpcErrorWrapper,
  toAppErrorPayload,
} from './errors'
import { wrap } from './result'

const NOISE = '网络波动，请稍后再试'
const remote = (rest: string) => `Error invoking remote method 'a:b': ${rest}`
const level = (depth: number): unknown => (depth ? { error: level(depth - 1) } : { msg: '深处' })

test.each([
  ['   ', { code: 401, msg: NOISE }],
  [undefined, { code: 401, msg: NOISE }],
  ['[object Object]', { code: 401, msg: NOISE }],
  [42, { code: 401, msg: '42' }],
  [new ApiError(9, ''), { code: 301, msg: '业务请求失败' }],
  [
    { code: 301, msg: ' ' },
    { code: 401, msg: NOISE },
  ],
  [Object.assign(new Error('用户不存在或不可登录'), { code: 500 }), { code: 401, msg: '用户不存在或不可登录' }],
  [Object.assign(new Error('用户不存在或不可登录'), { code: 301 }), { code: 301, msg: '用户不存在或不可登录' }],
  [Object.assign(new Error('connect ECONNREFUSED'), { code: 'ECONNREFUSED' }), { code: 401, msg: NOISE }],
  [new Error(remote('ApiError: 业务请求失败')), { code: 401, msg: '业务请求失败' }],
  [new Error(remote('TypeError: x')), { code: 401, msg: 'TypeError: x' }],
  [level(4), { code: 401, msg: '深处' }],
  [level(5), { code: 401, msg: NOISE }],
])('%o becomes a payload', (failure, payload) => expect(toAppErrorPayload(failure)).toEqual(payload))

test.each([
  ['HTTP 502', true],
  ['http 404 not found', true],
  ['HTTP/1.1 500', false],
  ['<html><title>502 Bad Gateway', true],
  ['the timeout was long', false],
  ['This operation was aborted', true],
])('noise of infrastructure: %s', (text, noise) => expect(isInfrastructureErrorMessage(text)).toBe(noise))

test.each([
  ['where it was thrown', new CancelledError(), true],
  ['rejected by the platform', new Error(remote(String(new CancelledError()))), true],
  ['as its text alone', new Error(toAppErrorPayload(new CancelledError()).msg), true],
  ['as the words of a service', new ApiError(500, new CancelledError().message), false],
])('a cancellation is known %s: %o', (_place, failure, known) => expect(isCancellation(failure)).toBe(known))

test('an empty remote failure keeps its wrapper, a wrapped failure its text', async () => {
  expect(stripIpcErrorWrapper(remote('  '))).toBe(remote('').trim())
  expect(await wrap(() => Promise.reject(new Error('验证码错误')))).toEqual({ ok: false, error: '验证码错误' })
})
