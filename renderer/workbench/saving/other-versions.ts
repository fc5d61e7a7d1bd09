import type { Copy } from './shelf'

type Versions = readonly Copy[]

/**
 * What gave way to the document that is shown, the last one first. It waits here until its user has decided, also after
 * the next start; while the disk is full it lives as long as the window.
 */
export class OtherVersions {
  #all?: Promise<Versions>

  constructor(
    private readonly read: () => Promise<Copy | undefined>,
    /** Without a copy there is nothing left. Answers whether the disk has it. */
    private readonly write: (copy?: Copy) => Promise<boolean>,
  ) {}

  async last(): Promise<Copy | undefined> {
    const [last] = await this.#known()
    return last
  }

  /** All versions of the user's own stay, and the last one from elsewhere. */
  add(copy: Copy): Promise<boolean> {
    // Two starts in a row may find the same one.
    const stays = ({ isOwn, keptAt }: Copy) => (copy.isOwn ? !isOwn || keptAt !== copy.keptAt : isOwn)
    return this.#change((all) => [copy, ...all.filter(stays)])
  }

  drop = (isDropped: (copy: Copy) => boolean): Promise<boolean> =>
    this.#change((all) => (all.some(isDropped) ? all.filter((copy) => !isDropped(copy)) : all))

  /** What is shown in place of one of them comes last: whoever goes on exchanging sees them all. */
  exchange = (copy: Copy, shown: Copy): Promise<boolean> =>
    this.#change((all) => [...all.filter((other) => other !== copy), shown])

  #known(): Promise<Versions> {
    this.#all ??= this.read().then((copy) => {
      if (!copy) return []
      // They lie together, so their time begins anew with each change.
      const { earlier = [], foundOldAt, ...last } = copy
      return [last, ...earlier]
    })
    return this.#all
  }

  async #change(change: (all: Versions) => Versions): Promise<boolean> {
    const before = this.#known()
    this.#all = before.then(change)
    if ((await before) === (await this.#all)) return true
    const [last, ...earlier] = await this.#all
    return this.write(last && { ...last, earlier })
  }
}
