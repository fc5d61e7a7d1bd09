// Values on their way between pages and main process: JSON, with byte arrays travelling behind it as they are.
// Beyond JSON it keeps undefined arguments, NaN and infinities, dates, byte arrays and buffers.

const MARK = '$wire'
const mark = (kind: string, value?: unknown) => ({ [MARK]: kind, value })
type Marked = { [MARK]: string; value: unknown }
export type Translate = (json: string) => string
const asIs: Translate = (json) => json

function packBytes(value: ArrayBuffer | ArrayBufferView, bytes: Uint8Array[]) {
  if (ArrayBuffer.isView(value) && !(value instanceof Uint8Array))
    throw new TypeError('Of the typed arrays only byte arrays can be sent')
  const view = value instanceof Uint8Array ? value : new Uint8Array(value)
  bytes.push(view)
  return mark(value instanceof Uint8Array ? 'bytes' : 'buffer', view.byteLength)
}

/** What needs no mark is not copied: listings of thousands of entries pass here. */
function packRecord(record: object, bytes: Uint8Array[]) {
  const fields = record as Record<string, unknown>
  // JSON would ask such an object for another form of itself.
  let packed = 'toJSON' in fields ? { ...fields } : fields
  for (const key of Object.keys(fields)) {
    const value = fields[key]
    const item = value === undefined ? value : pack(value, bytes)
    if (item === value) continue
    if (packed === fields) packed = { ...fields }
    packed[key] = item
  }
  return MARK in packed
    ? mark(
        'record',
        Object.entries(packed).filter(([, value]) => value !== undefined),
      )
    : packed
}

function packList(list: unknown[], bytes: Uint8Array[]) {
  const packed = list.map((item) => pack(item, bytes))
  return packed.every((item, index) => item === list[index]) ? list : packed
}

function pack(value: unknown, bytes: Uint8Array[]): unknown {
  if (value === undefined) return mark('undefined')
  if (typeof value === 'number' && !Number.isFinite(value)) return mark('number', String(value))
  if (typeof value === 'function') throw new TypeError('A function cannot be sent')
  if (typeof value !== 'object' || value === null) return value
  if (value instanceof Date) return mark('date', value.getTime())
  if (value instanceof ArrayBuffer || ArrayBuffer.isView(value)) return packBytes(value, bytes)
  return Array.isArray(value) ? packList(value, bytes) : packRecord(value, bytes)
}

/** Text, or, when the value holds bytes: length of the JSON (4 bytes), the JSON, then all byte arrays in order. */
export function encode(value: unknown, translate = asIs): string | Uint8Array<ArrayBuffer> {
  const bytes: Uint8Array[] = []
  const json = translate(JSON.stringify(pack(value, bytes)))
  if (!bytes.length) return json
  const head = new TextEncoder().encode(json)
  const message = new Uint8Array(bytes.reduce((length, part) => length + part.length, 4 + head.length))
  new DataView(message.buffer).setUint32(0, head.length)
  let end = 4
  for (const part of [head, ...bytes]) {
    message.set(part, end)
    end += part.length
  }
  return message
}

export function decode(data: string | Uint8Array, translate = asIs): unknown {
  if (typeof data === 'string') return unpack(JSON.parse(translate(data)), () => new Uint8Array())
  const headLength = new DataView(data.buffer, data.byteOffset).getUint32(0)
  let end = 4 + headLength
  const json = new TextDecoder().decode(data.subarray(4, end))
  return unpack(JSON.parse(translate(json)), (length) => {
    const start = end
    end += length
    return new Uint8Array(data.subarray(start, end))
  })
}

/** Works in place, so that large documents are not copied. */
function unpack(value: unknown, take: (length: number) => Uint8Array): unknown {
  if (typeof value !== 'object' || value === null) return value
  if (MARK in value) return restore(value as Marked, take)
  const fields = value as Record<string, unknown>
  for (const key of Object.keys(fields)) {
    const unpacked = unpack(fields[key], take)
    if (unpacked !== fields[key]) fields[key] = unpacked
  }
  return value
}

function restore({ [MARK]: kind, value }: Marked, take: (length: number) => Uint8Array): unknown {
  switch (kind) {
    case 'undefined':
      return undefined
    case 'number':
      return Number(value)
    case 'date':
      return new Date(value as number)
    case 'bytes':
      return take(value as number)
    case 'buffer':
      return take(value as number).buffer
    case 'record':
      return Object.fromEntries((value as [string, unknown][]).map(([key, field]) => [key, unpack(field, take)]))
  }
  throw new TypeError(`Unknown kind of value: ${kind}`)
}
