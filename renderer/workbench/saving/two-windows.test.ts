import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setCurrentUserId } from '../../account/current-user'
import { Seeded } from '../../model/testing/seeded'
import { UNSAVED_WORK_EVENT, type UnsavedWorkNews } from '../../shell/page-events'
import type { Draft } from './draft'
import { Drafts } from './drafts'
import type { Copy, Shelf } from './shelf'

/** Every edit adds a word of its own. */
interface Doc {
  words: readonly number[]
}

const TASK = 7
const sleep = (ms: number) => new Promise((done) => setTimeout(done, ms))
const wordsIn = (copies: readonly Copy[]) => copies.flatMap(({ document }) => (document as Doc).words)

let page: EventTarget
beforeEach(() => {
  vi.useFakeTimers()
  page = new EventTarget()
  vi.stubGlobal('window', page)
  setCurrentUserId(1)
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  setCurrentUserId(undefined)
})

/** Refuses, loses answers and is slow. It may keep what a list lacks, as the service does with shots. */
class Server {
  doc: Doc & { savedAt: number } = { words: [0], savedAt: 0 }
  isWell = true
  writes: { by: string; savedAt: number }[] = []
  /** Replaced by a write whose window had looked a moment too early to see it. */
  readonly raced = new Set<number>()
  /** How many writes each machine has met with its last look. */
  readonly seen = new Map<string, number>()

  constructor(
    readonly random: Seeded,
    readonly merges: boolean,
  ) {}

  async #answer<Value>(work: () => Value): Promise<Value> {
    const { random } = this
    const fate = this.isWell ? 'well' : random.pick(['refuses', 'forgets to answer', 'hangs', 'well', 'well', 'well'])
    await sleep(random.int(1, fate === 'hangs' ? 12000 : 200))
    if (fate === 'refuses') throw new Error('no')
    const value = work()
    await sleep(random.int(1, 200))
    if (fate === 'forgets to answer') throw new Error('no answer')
    return value
  }

  read = () => this.#answer(() => this.doc)

  look = (by: string) =>
    this.#answer(() => {
      this.seen.set(by, this.writes.length)
      return this.doc
    })

  put = (by: string, doc: Server['doc']) =>
    this.#answer(() => {
      const isRace = this.writes.slice(this.seen.get(by)).some((write) => write.by !== by)
      if (isRace) for (const word of this.doc.words) this.raced.add(word)
      this.writes.push({ by, savedAt: doc.savedAt })
      const others = this.merges ? this.doc.words.filter((word) => !doc.words.includes(word)) : []
      this.doc = { ...doc, words: [...doc.words, ...others] }
    })
}

/** A machine of its own, with the task open. */
class Machine {
  readonly faults: string[] = []
  /** All that was kept for its user to choose. */
  readonly offered = new Set<number>()
  draft?: Draft<Doc>
  #toldAt = -2
  #isOpening = false
  readonly #drafts: Drafts<Doc>
  readonly #copies = new Map<string, Copy>()

  constructor(
    readonly name: string,
    readonly server: Server,
  ) {
    const shelf: Shelf = {
      get: async (key) => this.#copies.get(key.join()),
      put: async (key, copy) => this.#copies.set(key.join(), copy),
      delete: async (key) => this.#copies.delete(key.join()),
    }
    const { merges } = server
    this.#drafts = new Drafts<Doc>(
      {
        name,
        stored: ({ words }) => ({ words, savedAt: Date.now() }),
        marksOf: (stored) => {
          const { words, savedAt } = stored as Server['doc']
          return merges ? words.map(String) : [String(savedAt)]
        },
        delay: 2000,
        retryDelay: 5000,
        ask: () => server.look(name),
        send: (_taskId, doc) => server.put(name, doc as Server['doc']),
      },
      shelf,
    )
    page.addEventListener(UNSAVED_WORK_EVENT, (event) => this.#hear((event as CustomEvent<UnsavedWorkNews>).detail))
  }

  #hear(news: UnsavedWorkNews) {
    if (news.fate !== 'other' || news.kind !== this.name) return
    const copy = this.#copies.get(`1,${this.name}/other,${TASK}`)
    const words = copy ? wordsIn([copy, ...(copy.earlier ?? [])]) : []
    const theirs = this.server.writes
      .slice(0, this.server.seen.get(this.name))
      .findLastIndex(({ by }) => by !== this.name)
    if (theirs <= this.#toldAt) this.faults.push(`${this.name} is offered ${words} though nobody else has written`)
    this.#toldAt = theirs
    for (const word of words) this.offered.add(word)
  }

  #read = async (newest: (answer: unknown) => Promise<unknown>): Promise<Doc> => ({
    words: ((await newest(await this.server.read())) as Doc).words,
  })

  async open() {
    if (this.#isOpening) return
    this.#isOpening = true
    // Until he has decided, the user is asked each time.
    this.#toldAt = -2
    this.draft = await this.#drafts.open(TASK, this.#read).catch(() => undefined)
    this.#isOpening = false
  }
  reload = () => this.#drafts.reload(TASK, this.#read).catch(() => undefined)
  close() {
    this.draft = undefined
    return this.#drafts.close(TASK)
  }
  type(word: number) {
    this.draft?.edit({ words: [...(this.draft.latest?.words ?? []), word] })
  }
}

async function live(seed: number): Promise<string[]> {
  const random = new Seeded(seed)
  const server = new Server(random, seed % 2 === 0)
  const machines = ['one', 'other'].map((name) => new Machine(name, server))
  const typed: number[] = []
  for (const machine of machines) void machine.open()
  await vi.advanceTimersByTimeAsync(1000)
  server.isWell = false
  for (let turn = 0; turn < 60; turn++) {
    await vi.advanceTimersByTimeAsync(random.int(0, random.chance(0.1) ? 20000 : 1500))
    const machine = random.pick(machines)
    const action = random.int(0, 19)
    if (!machine.draft) void machine.open()
    else if (action === 0) void machine.close()
    else if (action < 4) void machine.reload()
    else if (action < 8) void machine.draft.save()
    else {
      typed.push(turn + 1)
      machine.type(turn + 1)
    }
  }
  server.isWell = true
  await vi.advanceTimersByTimeAsync(60000)
  const kept = new Set([...server.doc.words, ...server.raced, ...machines.flatMap(({ offered }) => [...offered])])
  const lost = typed.filter((word) => !kept.has(word))
  return [...machines.flatMap(({ faults }) => faults), ...lost.map((word) => `${word} is lost`)]
}

test('two windows at one task: no word goes without being offered, and nothing is offered twice', async () => {
  const lives = Number(process.env.LIVES ?? 200)
  for (let seed = 1; seed <= lives; seed++) expect(await live(seed), `seed ${seed}`).toEqual([])
})
