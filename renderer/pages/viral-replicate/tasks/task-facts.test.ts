import { expect, test } from 'vitest'
import type { CloneTask } from '../../../../common/records/clone'
import { resultPixelSize, taskCoverImage, taskRemainingMs } from './task-facts'

const task: CloneTask = { id: 1, taskStatus: 1, createTime: '2026-04-12T08:00:00Z', duration: 10 }

test.each([
  ['720P', '16:9', 1280, 720],
  ['480P', 'adaptive', 480, 853],
  ['1080P', '21:9', 2520, 1080],
  ['', '1:1', 480, 480],
])('%s at %s', (resolution, ratio, width, height) => {
  expect(resultPixelSize(resolution, ratio)).toEqual({ width, height })
})

test('a film takes half a minute for each of its seconds', () => {
  expect(taskRemainingMs(task, Date.parse('2026-04-12T08:01:00Z'))).toBe(240_000)
  expect(taskRemainingMs({ ...task, createTime: '' }, Date.now())).toBe(0)
})

test('only pictures are covers', () => {
  expect(taskCoverImage({ ...task, coverUrl: 'http://a/b.WEBP?x=1.mp4' })).toBe('http://a/b.WEBP?x=1.mp4')
  expect(taskCoverImage({ ...task, coverUrl: 'http://a/b.mp4' })).toBeUndefined()
})
