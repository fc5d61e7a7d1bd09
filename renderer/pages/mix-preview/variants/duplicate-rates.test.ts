import { expect, test } from 'vitest'
import type { PreviewVariant } from '../../../../common/records/variant'
import { finish } from '../testing/finish'
import { segment, text, variant, voice } from '../testing/small-variants'
import { computeDuplicateRates, rankVariantsByDuplicateRate, segmentSignature } from './duplicate-rates'

const music = (file: string) => ({ bgmClips: [{ materialId: '', file, speed: 1 }] }) as Partial<PreviewVariant>

const pairs: [string, Partial<PreviewVariant>, Partial<PreviewVariant>, number, number, number][] = [
  [
    'one slot in common of three',
    { segments: [segment('s1', 'a'), segment('s2', 'a')] },
    { segments: [segment('s1', 'a'), segment('s3', 'c')] },
    ...([33.3333, 33.3333, 0] as const),
  ],
  [
    'the same pictures at another speed',
    { segments: [segment('s1', 'a')] },
    { segments: [segment('s1', 'a', { playbackSpeed: 1.001 })] },
    ...([0, 0, 0] as const),
  ],
  ['a text more', { textClips: [text('x'), text('y')] }, { textClips: [text(' x ')] }, 50, 0, 50],
  [
    'pictures alike, music not: what neither has does not count',
    { segments: [segment('', 'a')], ...music('m1') },
    { segments: [segment('', 'a')], ...music('m2') },
    ...([97.2973, 100, 0] as const),
  ],
  [
    'everything alike',
    { segments: [segment('s', 'a')], textClips: [text('x')], audioClips: [voice('v')], ...music('m') },
    { segments: [segment('s', 'a')], textClips: [text('x')], audioClips: [voice('v')], ...music('m') },
    ...([100, 100, 100] as const),
  ],
]
test.each(pairs)('%s', (_name, first, second, overall, video, words) => {
  const rates = finish(computeDuplicateRates([variant(1, first), variant(2, second)]))
  expect(rates.get('local-mix-1')).toMatchObject({ overall, video, text: words, compared: 1 })
  expect(rates.get('local-mix-2')).toEqual(rates.get('local-mix-1'))
})

test('the least repetitive film comes first, others keep their order, and the rates go along', () => {
  const alike = { segments: [segment('s1', 'a')] }
  const batch = [variant(1, alike), variant(2, alike), variant(3, { segments: [segment('s1', 'c')] })]
  const { variants, rates } = finish(rankVariantsByDuplicateRate(batch))
  expect(variants.map(({ id, index, combination }) => [id, index, combination.videoIndexes[0]])).toEqual([
    ['local-mix-1', 1, 3],
    ['local-mix-2', 2, 1],
    ['local-mix-3', 3, 2],
  ])
  expect([...rates].map(([id, { overall }]) => [id, overall])).toEqual([
    ['local-mix-1', 0],
    ['local-mix-2', 50],
    ['local-mix-3', 50],
  ])
  const single = [variant(7)]
  expect(finish(rankVariantsByDuplicateRate(single)).variants).toBe(single)
})

test('pictures are told apart by the thousandth', () => {
  expect(segmentSignature(segment('', 'm1', { sourceStart: 2.5, durationSeconds: 3.2 }))).toBe(
    'm1|x1000|in2500|dur3200',
  )
})
