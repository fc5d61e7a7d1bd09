import { setImmediate as turn } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { EncodeQueue } from './encode-queue'

test('so much runs at once, and earlier films go first', async () => {
  const queue = new EncodeQueue(() => 2)
  const started: string[] = []
  const ends = new Map<string, () => void>()
  const add = (film: number, part: string) =>
    queue.run(film, () => {
      started.push(part)
      return new Promise<void>((end) => ends.set(part, end))
    })
  const works = [add(2, '2a'), add(2, '2b'), add(2, '2c'), add(1, '1a'), add(2, '2d'), add(1, '1b')]
  for (let index = 0; index < works.length; index++) {
    expect(started).toHaveLength(Math.min(index + 2, works.length))
    ends.get(started[index] as string)?.()
    await turn()
  }
  expect(started).toEqual(['2a', '2b', '1a', '1b', '2c', '2d'])
  await Promise.all(works)
})
