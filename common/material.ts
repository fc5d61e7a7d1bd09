// A library item on its way from a material panel into an editor, in memory or as drag data.
import { finiteOr, toFiniteNumber } from './numbers'

export type MaterialKind = 'materials' | 'music' | 'sticker'

export interface MaterialPayload {
  kind: MaterialKind
  id: string
  name: string
  /** Short label shown with the item, such as its file extension. */
  meta: string
  cover: string
  /** Empty for a folder. */
  file: string
  preview: string
  /** 0 when the length is unknown. */
  durationSec: number
  spriteIndexJson?: string
  spriteSheetUrls?: string[]
  spriteUrl?: string
  /** Stands for the videos of this cloud folder. */
  folderId?: number
}

const textOf = (value: unknown): string => (value === undefined || value === null ? '' : String(value))

/** A parsed JSON value as a payload, or nothing. No track accepts an unknown kind. */
export function parseMaterialPayload(value: unknown): MaterialPayload | undefined {
  if (typeof value !== 'object' || value === null) return undefined
  const fields = value as Partial<Record<keyof MaterialPayload, unknown>>
  if (!fields.id || !fields.name || !fields.kind) return undefined
  return {
    kind: fields.kind as MaterialKind,
    id: String(fields.id),
    name: String(fields.name),
    meta: textOf(fields.meta),
    cover: textOf(fields.cover),
    file: textOf(fields.file),
    preview: textOf(fields.preview),
    durationSec: Math.max(0, finiteOr(fields.durationSec, 0)),
    spriteIndexJson: fields.spriteIndexJson as string | undefined,
    spriteSheetUrls: fields.spriteSheetUrls as string[] | undefined,
    spriteUrl: fields.spriteUrl as string | undefined,
    folderId: toFiniteNumber(fields.folderId),
  }
}

export const MATERIAL_MIME = 'application/x-quorix-material'
export const MATERIAL_LIST_MIME = 'application/x-quorix-material-list'
/** A catalog that is moved within its own tree. */
export const CATALOG_ID_MIME = 'application/x-lumivast-catalog-id'
/** Files and folders on their way to another folder of the drive. */
export const CLOUD_MOVE_MIME = 'application/x-quorix-cloud-move'

/** What is used of a web view's drag data. */
export interface DragData {
  readonly types: readonly string[]
  effectAllowed: string
  getData(type: string): string
  setData(type: string, data: string): void
}

const DRAG_PAYLOAD_MAX_CHARS = 60000
const CACHE_KEY_START = 'qrx-drag-cache:'
/** Payloads too long for drag data; only a key to them travels. */
const materialDragCache = new Map<string, MaterialPayload>()

export function serializeMaterialPayload(payload: MaterialPayload): string {
  const json = JSON.stringify(payload)
  if (json.length <= DRAG_PAYLOAD_MAX_CHARS) return json
  const key = `${CACHE_KEY_START}${payload.kind}:${payload.id}:${Date.now()}`
  materialDragCache.set(key, payload)
  return JSON.stringify({ ...payload, file: key, cover: '', preview: '' })
}

export const resolveCachedMaterialPayload = (payload: MaterialPayload): MaterialPayload =>
  materialDragCache.get(payload.file) ?? payload

let dragged: readonly MaterialPayload[] = []

/** What this page last began to drag: drag data can't be read before the drop. */
export const draggedMaterials = (): readonly MaterialPayload[] => dragged

export function writeMaterialDragData(data: DragData, payloads: readonly MaterialPayload[]): boolean {
  const [first] = payloads
  if (!first) return false
  dragged = payloads
  if (payloads.length > 1) data.setData(MATERIAL_LIST_MIME, `[${payloads.map(serializeMaterialPayload).join(',')}]`)
  data.setData(MATERIAL_MIME, serializeMaterialPayload(first))
  data.setData('text/plain', payloads.map(({ name }) => name).join(', '))
  data.effectAllowed = 'copy'
  return true
}

function readJson(data: DragData, type: string): unknown {
  try {
    return JSON.parse(data.getData(type))
  } catch {
    return undefined
  }
}

function readPayloads(values: unknown[]): MaterialPayload[] {
  return values.flatMap((value) => parseMaterialPayload(value) ?? []).map(resolveCachedMaterialPayload)
}

export const readSingleMaterialPayload = (data: DragData): MaterialPayload | undefined =>
  readPayloads([readJson(data, MATERIAL_MIME)])[0]

export function readMaterialDragPayloads(data: DragData): MaterialPayload[] {
  const list = readJson(data, MATERIAL_LIST_MIME)
  const payloads = Array.isArray(list) ? readPayloads(list) : []
  return payloads.length ? payloads : readPayloads([readJson(data, MATERIAL_MIME)])
}

/** Works while a drag is still over the page and its data can't be read yet. */
export const hasMaterialDragData = (data: Pick<DragData, 'types'>): boolean =>
  data.types.includes(MATERIAL_MIME) || data.types.includes(MATERIAL_LIST_MIME)
