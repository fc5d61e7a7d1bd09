import { randomInt } from 'node:crypto'
import type { SmsScene } from '../../common/records/account'
import { badArgument } from './refusal'

const VALID_MS = 5 * 60_000
const MOST_TRIES = 5

interface Sent {
  code: string
  until: number
  tries: number
}

/** Codes by phone and purpose. They are made at random and shown on the service's own console. */
export class SmsDesk {
  readonly #sent = new Map<string, Sent>()
  readonly #last = new Map<string, string>()
  readonly #log: (line: string) => void

  constructor(log: (line: string) => void) {
    this.#log = log
  }

  send(scene: SmsScene, phone: string): void {
    const code = String(randomInt(1_000_000)).padStart(6, '0')
    this.#sent.set(`${scene} ${phone}`, { code, until: Date.now() + VALID_MS, tries: 0 })
    this.#last.set(phone, code)
    this.#log(`SMS to ${phone}: ${code} (${scene})`)
  }

  /** A right code serves once. */
  check(scene: SmsScene, phone: string, code: string): void {
    const key = `${scene} ${phone}`
    const sent = this.#sent.get(key)
    if (sent && sent.until < Date.now()) throw badArgument('验证码已过期，请重新获取')
    if (sent?.code !== code) {
      if (sent && ++sent.tries >= MOST_TRIES) this.#sent.delete(key)
      throw badArgument('验证码错误')
    }
    this.#sent.delete(key)
  }

  last(phone: string): string | undefined {
    return this.#last.get(phone)
  }
}
