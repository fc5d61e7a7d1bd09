import { afterEach, expect, test, vi } from 'vitest'
import type { RendererErrorReport } from '../../../common/records/core'
import { installFakeBridge } from '../../testing/fake-bridge'
import { printFailedCalls } from './api-log-console'
import { reportOfError, reportOfRejection } from './error-reports'

afterEach(() => void vi.restoreAllMocks())

test('failed backend calls reach the console, with what was sent and answered', () => {
  const group = vi.spyOn(console, 'groupCollapsed').mockImplementation(() => {})
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  printFailedCalls()
  const bridge = installFakeBridge({ apiLog: {} })
  printFailedCalls()
  const call = { method: 'POST', url: '/api/auth/login', status: 200, ms: 12 }
  bridge.push('apiLog', 'onLog', { ...call, code: 200 })
  bridge.push('apiLog', 'onLog', { ...call, code: 400, msg: '验证码错误', request: { phone: '138' } })
  bridge.push('apiLog', 'onLog', call)
  expect(group.mock.calls).toEqual([
    ['[API] POST | /api/auth/login | HTTP 200 | code=400 | 验证码错误 | 12ms'],
    ['[API] POST | /api/auth/login | HTTP 200 | 12ms'],
  ])
  expect(log.mock.calls).toEqual([['request →', { phone: '138' }]])
  bridge.remove()
})

test('what is told of an error that nobody caught', () => {
  const failure = new Error('no project')
  const place = { filename: 'index.js', lineno: 3, colno: 7 }
  expect(reportOfError(new ErrorEvent('error', { ...place, error: failure }))).toEqual({
    message: 'window.error',
    stack: failure.stack,
    source: 'index.js',
    line: 3,
    col: 7,
  })
  const rejected = (reason: unknown): RendererErrorReport =>
    reportOfRejection(new PromiseRejectionEvent('unhandledrejection', { promise: Promise.resolve(), reason }))
  expect([failure, '已取消', 7].map((reason) => rejected(reason).message)).toEqual([
    'no project',
    '已取消',
    'unhandledrejection',
  ])
})
