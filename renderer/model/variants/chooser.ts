// Picks the combinations of a batch, so that its films repeat each other as little as possible.
import { encodeCombination } from './combination'
import { seededRandom } from './random'

/** How often a combination is drawn anew when its pictures are taken; then the next free one is searched. */
const MOST_DRAWS = 4

function shuffle(items: number[], random: () => number): void {
  for (let last = items.length - 1; last > 0; last--) {
    const at = Math.floor(random() * (last + 1))
    const item = items[last] as number
    items[last] = items[at] as number
    items[at] = item
  }
}

class Chooser {
  readonly #radices: readonly number[]
  /** For every place and option the earlier combinations that took it. */
  readonly #users: number[][][]
  /** How many places each earlier combination shares with the one that is drawn. */
  readonly #shared: Uint32Array
  readonly #random: () => number

  constructor(radices: readonly number[], count: number, random: () => number) {
    this.#radices = radices
    this.#users = radices.map((radix) => Array.from({ length: radix }, () => []))
    this.#shared = new Uint32Array(count)
    this.#random = random
  }

  /**
   * Takes for each place the option that the least alike combinations have taken. The sum grows with the square of what
   * two of them share, which evens out the options of a place and keeps apart those that are alike already.
   */
  draw(places: readonly number[]): number[] {
    const digits = this.#radices.map(() => 0)
    this.#shared.fill(0)
    for (const place of places) {
      let cheapest = Infinity
      let ties = 0
      for (const [option, users] of (this.#users[place] as number[][]).entries()) {
        let cost = 0
        for (const user of users) cost += 2 * (this.#shared[user] as number) + 1
        if (cost > cheapest) continue
        ties = cost < cheapest ? 1 : ties + 1
        cheapest = cost
        if (this.#random() * ties < 1) digits[place] = option
      }
      for (const user of this.#users[place]?.[digits[place] as number] ?? []) (this.#shared[user] as number)++
    }
    return digits
  }

  take(digits: readonly number[], combination: number): void {
    for (const [place, digit] of digits.entries()) this.#users[place]?.[digit]?.push(combination)
  }
}

/** Counts the first places on by one. */
function advance(digits: number[], radices: readonly number[], places: number): void {
  for (let place = 0; place < places; place++) {
    const next = (digits[place] as number) + 1
    digits[place] = next < (radices[place] as number) ? next : 0
    if (digits[place] !== 0) return
  }
}

/**
 * The first `pictures` radices choose pictures; no two combinations have the same ones. Asked for more, the same
 * arguments give the same list with more behind it. `count` must not be above the product of those radices.
 */
export function chooseCombinationIndexes(
  count: number,
  seed: string,
  radices: readonly number[],
  pictures: number,
): { indexes: bigint[] } {
  const random = seededRandom(seed)
  const chooser = new Chooser(radices, count, random)
  const open = [...radices.keys()].filter((place) => (radices[place] as number) > 1)
  const picturePlaces = open.filter((place) => place < pictures)
  const soundPlaces = open.filter((place) => place >= pictures)
  const taken = new Set<string>()
  const pictureKey = (digits: readonly number[]) => digits.slice(0, pictures).join()

  const indexes = Array.from({ length: count }, (_, combination) => {
    let digits: number[] = []
    for (let draws = 0; draws === 0 || (draws < MOST_DRAWS && taken.has(pictureKey(digits))); draws++) {
      shuffle(picturePlaces, random)
      digits = chooser.draw([...picturePlaces, ...soundPlaces])
    }
    while (taken.has(pictureKey(digits))) advance(digits, radices, pictures)
    taken.add(pictureKey(digits))
    chooser.take(digits, combination)
    return encodeCombination(digits, radices)
  })
  return { indexes }
}
