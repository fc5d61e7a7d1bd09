// The material catalog last chosen for a task.
const KEY = 'quorix.materialCatalog.'

export interface RememberedCatalog {
  id: number
  name: string
}

const isId = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value) && value > 0

export function readCatalogMemory(memoryKey: string): RememberedCatalog | undefined {
  if (!memoryKey) return undefined
  try {
    const { id, name } = JSON.parse(localStorage.getItem(KEY + memoryKey) ?? '{}') ?? {}
    return isId(id) ? { id, name: typeof name === 'string' ? name : '' } : undefined
  } catch {
    return undefined
  }
}

export function writeCatalogMemory(memoryKey: string, { id, name }: RememberedCatalog): void {
  if (!memoryKey || !isId(id)) return
  try {
    localStorage.setItem(KEY + memoryKey, JSON.stringify({ id, name }))
  } catch {
    // The next task simply opens where its project lies.
  }
}
