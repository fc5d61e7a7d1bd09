// Where each tool's user last stood. Storage that is full or missing only means that nothing is remembered.
import type { CatalogNode } from '../catalog/catalog-tree'
import type { FolderCrumb } from '../material/folder-path'

/** The last folder shown. The path starts with the catalog itself. */
export interface AssetPickerMemory {
  catalogId: number
  catalogName: string
  path: readonly FolderCrumb[]
}

const MEMORY_KEY = 'lumivast:asset-picker:memory:'
const PROJECT_KEY = 'lumivast:asset-picker:project:'
const AI_IMAGE_KEY = 'ai-image:'
const LAST_PROJECT_KEY = 'lumivast:ai-image:last-project-id'

function read(key: string): string {
  try {
    return localStorage.getItem(key) ?? ''
  } catch {
    return ''
  }
}
function write(key: string, text: string): void {
  try {
    localStorage.setItem(key, text)
  } catch {
    // See above.
  }
}

/** A whole number above 0, or 0. */
const idOf = (value: unknown): number => {
  const id = typeof value === 'number' || typeof value === 'string' ? Math.floor(Number(value)) : 0
  return id > 0 && Number.isFinite(id) ? id : 0
}
const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')

/** The project that a catalog belongs to or is; 0 for none. */
export const catalogProjectId = ({ id, project, projectId = 0 }: CatalogNode): number =>
  projectId > 0 ? projectId : project ? id : 0

/** Tools that work on the same project share it: "ai-image:2:product" and "ai-image:2" do. */
export function assetPickerProjectKey(kind: string, cacheKey?: string): string {
  if (!cacheKey) return kind
  const image = /^ai-image:[^:]+(?=:|$)/.exec(cacheKey)
  if (image) return image[0]
  return cacheKey.split(':')[0] === 'ai-film' ? 'ai-film' : cacheKey
}

export function readAssetPickerProject(key: string): number {
  const stored = idOf(read(PROJECT_KEY + key))
  if (stored || !key.startsWith(AI_IMAGE_KEY)) return stored
  const [, category] = key.split(':')
  return idOf(read(`${LAST_PROJECT_KEY}:${category}`)) || idOf(read(LAST_PROJECT_KEY))
}

export function saveAssetPickerProject(key: string, id: number): void {
  if (key && idOf(id)) write(PROJECT_KEY + key, String(idOf(id)))
}

export function readAssetPickerMemory(cacheKey: string): AssetPickerMemory | undefined {
  let stored: Partial<Record<keyof AssetPickerMemory, unknown>> | null
  try {
    stored = JSON.parse(read(MEMORY_KEY + cacheKey))
  } catch {
    return undefined
  }
  const catalogId = idOf(stored?.catalogId)
  if (!catalogId) return undefined
  const catalogName = textOf(stored?.catalogName)
  const entries: Partial<Record<keyof FolderCrumb, unknown>>[] = Array.isArray(stored?.path) ? stored.path : []
  const path = entries.map((entry) => ({ id: idOf(entry?.id), name: textOf(entry?.name) })).filter(({ id }) => id)
  if (path[0]?.id !== catalogId) path.unshift({ id: catalogId, name: catalogName })
  return { catalogId, catalogName, path }
}

export function saveAssetPickerMemory(cacheKey: string, { catalogId, catalogName, path }: AssetPickerMemory): void {
  if (!cacheKey || !(catalogId > 0)) return
  const stored = path.length ? path : [{ id: catalogId, name: catalogName }]
  write(MEMORY_KEY + cacheKey, JSON.stringify({ catalogId, catalogName, path: stored }))
}
