import { createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto'
import { existsSync, rmSync } from 'node:fs'
import { copyFile, mkdir, rename, rm, stat } from 'node:fs/promises'
import path from 'node:path'
import { onceFree } from '../../common/once-free.mjs'

const INCOMING = 'incoming'
const UPLOAD_HOURS = 2
const KEY = /^[a-z0-9]+(?:\/[a-z0-9-]+)+\.[a-z0-9]{1,8}$/

export interface Owner {
  enterpriseId: number
  userId: number
}
interface UploadCredential {
  uploadUrl: string
  objectKey: string
}

/** Writes the object that has this name (without its ending) to a file; writes nothing for a name it does not know. */
type Maker = (name: string, target: string) => Promise<void>

/** The files of the object storage: who may upload what, under which address it is read, and where it lies. */
export class Objects {
  readonly folder: string
  readonly #origin: () => string
  readonly #secret = randomBytes(32)
  /** Keys that may be written to. */
  readonly #awaited = new Set<string>()
  readonly #makers = new Map<string, Maker>()
  readonly #making = new Map<string, Promise<void>>()

  constructor(folder: string, origin: () => string) {
    this.folder = folder
    this.#origin = origin
    // What was on its way in when the service ended never arrives.
    rmSync(path.join(folder, INCOMING), { recursive: true, force: true })
  }

  /** A key names its owner, so that nobody can pass a stranger's object off as an upload of their own. */
  newKey({ enterpriseId, userId }: Owner, extension: string, folder = 'files', name: string = randomUUID()): string {
    const ending = /^\.?([a-z0-9]{1,8})$/i.exec(extension.trim())?.[1]?.toLowerCase() ?? 'bin'
    return `${enterpriseId}/${userId}/${folder}/${name}.${ending}`
  }
  isOwn({ enterpriseId, userId }: Owner, key: string): boolean {
    return KEY.test(key) && key.startsWith(`${enterpriseId}/${userId}/`)
  }
  isOfTeam({ enterpriseId }: Owner, key: string): boolean {
    return KEY.test(key) && key.startsWith(`${enterpriseId}/`)
  }

  address(key: string): string {
    return `${this.#origin()}/${key}`
  }

  credential(key: string): UploadCredential {
    const expires = Date.now() + UPLOAD_HOURS * 3_600_000
    this.#awaited.add(key)
    return {
      uploadUrl: `${this.address(key)}?expires=${expires}&signature=${this.#sign(key, expires)}`,
      objectKey: key,
    }
  }
  mayUpload(key: string, query: URLSearchParams): boolean {
    const expires = Number(query.get('expires'))
    const given = Buffer.from(query.get('signature') ?? '')
    const expected = Buffer.from(this.#sign(key, expires))
    return (
      this.#awaited.has(key) &&
      expires > Date.now() &&
      given.length === expected.length &&
      timingSafeEqual(given, expected)
    )
  }
  /** What was confirmed can't be exchanged any more. */
  endUpload(key: string): void {
    this.#awaited.delete(key)
  }
  #sign(key: string, expires: number) {
    return createHmac('sha256', this.#secret).update(`${key}\n${expires}`).digest('hex')
  }

  /** Where an object lies; nothing for what is no key. */
  file(key: string): string | undefined {
    return KEY.test(key) ? path.join(this.folder, ...key.split('/')) : undefined
  }
  async open(key: string): Promise<{ file: string; size: number; tag: string } | undefined> {
    const file = this.file(key)
    if (!file) return undefined
    const stats = await stat(file).catch(() => this.#make(key, file))
    if (!stats?.isFile()) return undefined
    return { file, size: stats.size, tag: `"${stats.size.toString(36)}-${Math.round(stats.mtimeMs).toString(36)}"` }
  }

  /** Objects below "shared/<folder>/" are made when they are first read. */
  share(folder: string, maker: Maker): void {
    this.#makers.set(`shared/${folder}/`, maker)
  }
  async #make(key: string, file: string) {
    const [folder = '', name = ''] = /^(.+\/)(.+)\./.exec(key)?.slice(1) ?? []
    const maker = this.#makers.get(folder)
    if (!maker) return undefined
    const running = this.#making.get(key) ?? this.#makeOnce(key, (target) => maker(name, target))
    this.#making.set(key, running)
    await running.finally(() => this.#making.delete(key))
    return stat(file).catch(() => undefined)
  }
  async #makeOnce(key: string, write: (target: string) => Promise<void>) {
    // Programs choose the format by the ending, so the draft has it too.
    const draft = `${await this.draft()}${path.extname(key)}`
    await write(draft)
    if (existsSync(draft)) await this.keep(draft, key)
  }

  /** A place for an object on its way in; `keep` makes it readable. */
  async draft(): Promise<string> {
    const folder = path.join(this.folder, INCOMING)
    await mkdir(folder, { recursive: true })
    return path.join(folder, randomUUID())
  }
  async keep(draft: string, key: string): Promise<void> {
    const file = this.file(key)
    if (!file) throw new Error(`No object key: ${key}`)
    await mkdir(path.dirname(file), { recursive: true })
    await onceFree(() => rename(draft, file))
  }
  async discard(draft: string): Promise<void> {
    await rm(draft, { recursive: true, force: true })
  }
  async copyIn(source: string, key: string): Promise<void> {
    const draft = await this.draft()
    await copyFile(source, draft)
    await this.keep(draft, key)
  }

  async remove(keys: Iterable<string | undefined>): Promise<void> {
    for (const key of keys) {
      const file = key && this.file(key)
      if (file) await rm(file, { force: true })
    }
  }
  async removeTeam(enterpriseId: number): Promise<void> {
    await rm(path.join(this.folder, String(enterpriseId)), { recursive: true, force: true })
  }
}
