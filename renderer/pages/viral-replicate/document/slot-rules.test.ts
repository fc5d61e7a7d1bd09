import { expect, test } from 'vitest'
import type { SlotAsset } from './slot-asset'
import { validateSlotAsset } from './slot-rules'
import type { SlotKind } from './slots'

const MEBIBYTE = 1024 ** 2
const file: SlotAsset = {
  ...{ id: 1, name: 'a', coverUrl: '', url: 'a' },
  ...{ fileFormat: 30, durationSec: 10, fileSize: 0, extension: 'mp3' },
}

test.each<[SlotKind, Partial<SlotAsset>, string | undefined]>([
  ['voice', { durationSec: 4.4 }, '参考音频时长须为 5–60 秒'],
  ['voice', { durationSec: 4.6 }, undefined],
  ['voice', { durationSec: 0 }, '无法读取参考音频时长'],
  ['bgm', { fileSize: 16 * MEBIBYTE }, 'BGM不能超过 15MB'],
  ['bgm', { fileSize: 16 * MEBIBYTE, fileFormat: 10, extension: 'mp4' }, undefined],
  ['bgm', { extension: 'ogg' }, 'BGM请使用 mp4、mov、webm、mp3、wav 或 m4a'],
  ['source', { extension: 'mp4', durationSec: 70 }, '参考视频时长必须在 4 到 60 秒之间'],
  ['source', { extension: 'mp4', durationSec: 0 }, undefined],
  ['source', { extension: 'avi' }, '参考视频请使用 mp4、mov 或 webm'],
  ['product', { fileSize: 21 * MEBIBYTE }, '图片不能超过 20MB'],
])('%s with %o', (kind, change, fault) => {
  expect(validateSlotAsset(kind, { ...file, ...change })).toBe(fault)
})
