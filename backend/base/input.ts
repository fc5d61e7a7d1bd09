import { type Fields, isRecord } from '../../common/values'
import { badArgument } from './refusal'

/** The arguments of a call, whether they came in the path, the query or the body. */
export class Input {
  readonly fields: Fields
  constructor(fields: Fields) {
    this.fields = fields
  }

  /** Trimmed; empty when absent. */
  text(name: string): string {
    const value = this.fields[name]
    return typeof value === 'string' || typeof value === 'number' ? String(value).trim() : ''
  }

  required(name: string, refusal = '参数错误'): string {
    const text = this.text(name)
    if (!text) throw badArgument(refusal)
    return text
  }

  number(name: string): number | undefined {
    const value = this.fields[name]
    if (value === undefined || value === null || value === '') return undefined
    const number = Number(value)
    return Number.isFinite(number) ? number : undefined
  }

  /** A whole number above 0. */
  id(name: string): number {
    const id = this.number(name)
    if (!isId(id)) throw badArgument()
    return id
  }

  ids(name: string): number[] {
    const list = this.list(name).map(Number)
    if (!list.every(isId)) throw badArgument()
    return [...new Set(list)]
  }

  flag(name: string): boolean | undefined {
    const value = this.fields[name]
    if (value === undefined || value === null || value === '') return undefined
    return value === true || value === 'true' || value === 1 || value === '1'
  }

  list(name: string): unknown[] {
    const value = this.fields[name]
    return Array.isArray(value) ? value : []
  }

  records(name: string): Input[] {
    return this.list(name).map((entry) => {
      if (!isRecord(entry)) throw badArgument()
      return new Input(entry)
    })
  }

  texts(name: string): string[] {
    return this.list(name).filter((entry): entry is string => typeof entry === 'string')
  }

  one<T extends string>(name: string, choice: readonly T[]): T | undefined {
    const text = this.text(name)
    return choice.find((entry) => entry === text)
  }

  /** Which page of a listing; without both numbers the whole listing is meant. */
  page(sizeName = 'size'): { page: number; size: number } | undefined {
    const size = this.number(sizeName)
    if (size === undefined || size < 1) return undefined
    return { page: Math.max(1, Math.floor(this.number('page') ?? 1)), size: Math.floor(size) }
  }
}

const isId = (value: unknown): value is number => typeof value === 'number' && Number.isSafeInteger(value) && value > 0
