import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Draft } from './draft'
import { onFailedSave } from './failed-saves'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a save that goes on failing is told of once, and again after one that went well', async () => {
  let refusal: string | undefined = '服务维护中'
  const write = async () => {
    if (refusal) throw refusal
  }
  const draft = new Draft<{ text: string }>({ write, delay: 10, retryDelay: 100 })
  await draft.load(async () => ({ text: '' }))
  const told: unknown[] = []
  const stop = onFailedSave(draft, (error) => told.push(error))

  draft.edit({ text: '一' })
  await vi.advanceTimersByTimeAsync(350)
  expect(told).toEqual(['服务维护中'])
  refusal = undefined
  await vi.advanceTimersByTimeAsync(100)
  refusal = '没有网络'
  draft.edit({ text: '二' })
  await vi.advanceTimersByTimeAsync(350)
  expect(told).toEqual(['服务维护中', '没有网络'])
  stop()
})
