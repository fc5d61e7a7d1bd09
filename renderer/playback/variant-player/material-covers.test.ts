import { afterEach, expect, test, vi } from 'vitest'
import type { PreviewVariant } from '../../../common/records/variant'
import { coverOf, MaterialCovers } from './material-covers'

const filmOf = (material: number) =>
  ({ index: 1, segments: [{ materialId: `m${material}`, url: `/${material}.mp4`, sourceStart: 0 }] }) as PreviewVariant
const films = Array.from({ length: 20 }, (_, material) => filmOf(material))

afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test('frames are grabbed a few at a time, first for what is seen now, and again later where none came', async () => {
  const calls: string[][] = []
  const covers = new MaterialCovers()
  const requestMaterialCovers = async ({ items }: { items: { key: string; materialId?: string }[] }) => {
    // The batch m0 to m7 is still under way here. Once it is settled, m6 and m7 drop out of the
    // new wish, so the second batch begins at m8.
    calls.push(items.map(({ materialId = '' }) => materialId))
    // The user scrolls on before the first answer.
    if (calls.length === 1) covers.want(films.slice(6, 18))
    // A rejected request counts as an answer without frames, so all of m8 to m15 fail and the work
    // goes on.
    if (calls.length === 2) throw new Error('the window lost its other side')
    // Leaves out the first frame of each answered batch, which makes m0 and m16 fail too.
    return { frames: items.slice(1).map(({ key }) => ({ key, coverUrl: `/cover/${key}` })) }
  }
  vi.stubGlobal('window', { timeline: { requestMaterialCovers } })
  covers.want([...films.slice(0, 10), filmOf(0)])
  await expect.poll(() => calls).toHaveLength(3)
  expect(calls.map((names) => names.join())).toEqual([
    'm0,m1,m2,m3,m4,m5,m6,m7',
    'm8,m9,m10,m11,m12,m13,m14,m15',
    'm16,m17',
  ])
  await expect.poll(() => coverOf(filmOf(17), covers.state).url).toMatch(/^\/cover\/m17/)
  for (const failed of [0, 8, 16]) expect(coverOf(filmOf(failed), covers.state).url).toBe(undefined)
  covers.want(films.slice(0, 18))
  // Can be checked without waiting: want sends its first request before it returns, so a fourth
  // would be recorded by now.
  expect(calls).toHaveLength(3)
  const now = performance.now()
  vi.spyOn(performance, 'now').mockReturnValue(now + 60_000)
  covers.want(films.slice(0, 18))
  await expect.poll(() => calls).toHaveLength(5)
  // Ten failed in all, m0, m8 to m15 and m16, which makes one batch of eight and one of two.
  expect(calls.slice(3).map((names) => names.join())).toEqual(['m0,m8,m9,m10,m11,m12,m13,m14', 'm15,m16'])
})

test('of the variant that is open every shot has its own picture', async () => {
  const asked: number[] = []
  const requestMaterialCovers = async ({ items }: { items: { atSeconds: number }[] }) => {
    asked.push(...items.map(({ atSeconds }) => atSeconds))
    return { frames: [] }
  }
  vi.stubGlobal('window', { timeline: { requestMaterialCovers } })
  const shots = [0, 10, 20].map((sourceStart) => ({ materialId: 'm', url: '/m.mp4', sourceStart, sourceDuration: 5 }))
  const film = { index: 1, segments: shots } as PreviewVariant
  // The film is both a card and the opened one. Its first shot has the same key in both roles, so
  // three frames are asked for and not four.
  new MaterialCovers().want([film], film)
  await expect.poll(() => asked.map((seconds) => Math.floor(seconds / 10))).toEqual([0, 1, 2])
})
