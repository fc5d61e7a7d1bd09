import { expect, test } from 'vitest'
import { decode, encode } from './wire'

const roundTrip = (value: unknown) => decode(encode(value))

test('values arrive as they were sent', () => {
  const values = [
    [undefined, null, '', '配音 🎬', true, -1.5],
    [Number.NaN, Number.POSITIVE_INFINITY, new Date(1_700_000_000_000)],
    { nested: [{ list: [undefined, { deep: Number.NaN }] }], gone: undefined },
    [new Uint8Array([1, 2, 3]), { second: new Uint8Array(0), third: new Uint8Array([255]) }],
    { $wire: 'bytes', value: 9, inner: { $wire: Number.NaN } },
  ]
  expect(roundTrip(values)).toEqual(values)
  expect(roundTrip([new Uint8Array([7, 8]).buffer])).toEqual([new Uint8Array([7, 8]).buffer])
  expect(roundTrip(Buffer.from([9, 10]).subarray(1))).toEqual(new Uint8Array([10]))
})

test('what would arrive broken is refused', () => {
  for (const value of [() => 1, new Float32Array(2), 10n]) expect(() => encode({ value })).toThrow(TypeError)
})

test('addresses are translated beside bytes as well', () => {
  const there = encode({ url: 'film://a', bytes: new Uint8Array([1]) }, (json) => json.replace('film://', 'http://x/'))
  expect(decode(there)).toEqual({ url: 'http://x/a', bytes: new Uint8Array([1]) })
})
