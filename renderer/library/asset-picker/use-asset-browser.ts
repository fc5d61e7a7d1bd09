import { useEffect, useRef, useState } from 'react'
import type { CloudItem } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { useLatest } from '../../ui/use-latest'
import { type CatalogNode, FOLDER_ROLE, findCatalogNode, findCatalogPath } from '../catalog/catalog-tree'
import { type CatalogLoadResult, loadFolderCatalogs } from '../catalog/load-catalogs'
import type { FolderCrumb } from '../material/folder-path'
import { ASSET_PICKER_KINDS, type AssetPickerKind } from './asset-kinds'
import { listBusinessFolderItems } from './list-business-folder-items'
import {
  type AssetPickerMemory,
  catalogProjectId,
  readAssetPickerMemory,
  readAssetPickerProject,
  saveAssetPickerMemory,
  saveAssetPickerProject,
} from './picker-memory'

export interface AssetBrowserOptions {
  open: boolean
  kind: AssetPickerKind
  cacheKey: string
  projectKey: string
  onProjectChange?: (projectId: number, catalogName: string) => void
  /** The user moved on: what was said about the last place no longer holds. */
  onMove: () => void
}

interface Listing {
  /** Of the folder that the rest belongs to. */
  folderId: number
  items: readonly CloudItem[]
  loading: boolean
  error: string
}
interface Place {
  catalog: { id: number; name: string }
  path: readonly FolderCrumb[]
}

const NOTHING_YET: Listing = { folderId: 0, items: [], loading: true, error: '' }
/** Thousands of entries take a while to arrive: a large folder shows its first ones meanwhile. */
const FIRST = { page: 1, size: 100 }

const SHARED_PROJECT = /^(?:共享项目|默认项目)\s*\//
const NOWHERE: Place = { catalog: { id: 0, name: '' }, path: [] }
const NO_CATALOGS: CatalogLoadResult = { catalogs: [], sharedCatalogId: 0 }

/** Where a picker opens when nothing is remembered. */
const defaultCatalog = ({ catalogs, sharedCatalogId }: CatalogLoadResult): CatalogNode | undefined =>
  catalogs.find(({ name }) => SHARED_PROJECT.test(name)) ??
  catalogs.find(({ id }) => id === sharedCatalogId) ??
  catalogs[0]

const crumbOf = ({ id, name }: { id: number; name: string }): FolderCrumb => ({ id, name })

/** Walks the drive: catalogs, folders and the hidden folders of task outputs. Comes back to where it was left. */
export function useAssetBrowser(options: AssetBrowserOptions) {
  const { open, kind } = options
  const { t } = useI18n()
  const latest = useLatest(options)
  const { uploadType, mediaType } = ASSET_PICKER_KINDS[kind]
  const [loaded, setLoaded] = useState(NO_CATALOGS)
  const [place, setPlace] = useState(NOWHERE)
  const [listing, setListing] = useState(NOTHING_YET)
  /** Hidden folders met on the way, which are listed by their tasks. */
  const [businessFolders] = useState(() => new Map<number, { projectId: number; kind: number }>())
  const request = useRef(0)
  /** Another one looks for the catalogs again. */
  const [start, setStart] = useState({ quietly: false })

  const read = async (folderId: number, part?: typeof FIRST) => {
    const answer = await window.cloud.browse({ uploadType, folderId, mediaType, ...part })
    if (!answer.ok) throw new Error(answer.error || t('aiFilm.picker.loadFailed'))
    return answer.data
  }
  const list = async (folderId: number, part?: typeof FIRST): Promise<readonly CloudItem[]> => {
    const business = businessFolders.get(folderId)
    if (business) return listBusinessFolderItems(business.projectId, business.kind)
    return (await read(folderId, part)).items
  }

  const noteBusinessFolder = (
    catalogs: readonly CatalogNode[],
    { id, folderRole, businessKind = 0, parentId }: CloudItem,
  ) => {
    const projectId = findCatalogNode(catalogs, parentId)?.projectId ?? 0
    if (folderRole === FOLDER_ROLE.business && businessKind > 0 && projectId > 0)
      businessFolders.set(id, { projectId, kind: businessKind })
  }

  const keepProject = (node: CatalogNode | undefined) => {
    const projectId = node ? catalogProjectId(node) : 0
    if (!node || !projectId) return
    saveAssetPickerProject(latest.current.projectKey, projectId)
    latest.current.onProjectChange?.(projectId, node.name)
  }

  const load = async ({ catalog, path }: Place, quietly = false) => {
    const folderId = path.at(-1)?.id ?? catalog.id
    const current = ++request.current
    if (!quietly) setListing((now) => ({ ...NOTHING_YET, folderId, items: now.folderId === folderId ? now.items : [] }))
    const showFirst = (items: readonly CloudItem[]) => {
      if (current === request.current) setListing((now) => (now.loading && !now.items.length ? { ...now, items } : now))
    }
    const listInSteps = async () => {
      if (businessFolders.has(folderId)) return list(folderId)
      const first = read(folderId, FIRST)
      // Folders of task outputs lie in the catalog itself, and only the whole list names them.
      if (path.length === 1) {
        // What goes wrong with the first ones goes wrong with the whole list as well, and is told there.
        first.then(({ items }) => showFirst(items)).catch(() => {})
        return list(folderId)
      }
      const { items, fileCount } = await first
      if (fileCount <= items.length || current !== request.current) return items
      showFirst(items)
      return list(folderId)
    }
    try {
      const items = await listInSteps()
      if (current === request.current) setListing({ folderId, items, loading: false, error: '' })
    } catch (failure) {
      const error = (failure instanceof Error && failure.message) || t('aiFilm.picker.loadFailed')
      if (current === request.current) setListing((now) => ({ ...now, loading: false, error }))
    }
  }

  const goTo = (next: Place) => {
    setPlace(next)
    saveAssetPickerMemory(latest.current.cacheKey, {
      catalogId: next.catalog.id,
      catalogName: next.catalog.name,
      path: next.path,
    })
    latest.current.onMove()
    void load(next)
  }

  const switchCatalog = (node: CatalogNode) => {
    keepProject(node)
    goTo({ catalog: crumbOf(node), path: [crumbOf(node)] })
  }

  /** As far down the remembered path as its folders still exist. */
  const restore = async (
    catalogs: readonly CatalogNode[],
    node: CatalogNode,
    memory: AssetPickerMemory | undefined,
  ) => {
    const current = ++request.current
    const path = [crumbOf(node)]
    setPlace({ catalog: crumbOf(node), path })
    for (const crumb of memory?.catalogId === node.id ? memory.path.slice(1) : []) {
      const parentId = path.at(-1)?.id ?? node.id
      const find = (items: readonly CloudItem[]) => items.find((item) => item.folder && item.id === crumb.id)
      const look = (part?: typeof FIRST) => list(parentId, part).then(find, () => undefined)
      // Folders come first, and those of task outputs only with everything else.
      const folder = (await look(FIRST)) ?? (await look())
      if (current !== request.current) return
      if (!folder) break
      noteBusinessFolder(catalogs, folder)
      path.push({ id: folder.id, name: folder.name || crumb.name })
    }
    keepProject(node)
    goTo({ catalog: crumbOf(node), path })
  }

  const openAt = (result: CatalogLoadResult) => {
    const { catalogs } = result
    const memory = readAssetPickerMemory(latest.current.cacheKey)
    const projectId = readAssetPickerProject(latest.current.projectKey)
    const ofProject =
      projectId > 0
        ? (catalogs.find((node) => catalogProjectId(node) === projectId) ?? findCatalogNode(catalogs, projectId))
        : undefined
    const remembered = ofProject ?? (memory && findCatalogNode(catalogs, memory.catalogId))
    const first = defaultCatalog(result)
    if (remembered) void restore(catalogs, remembered, memory)
    else if (first) switchCatalog(first)
    else {
      setPlace(NOWHERE)
      setListing({ ...NOTHING_YET, loading: false })
    }
  }
  const latestOpenAt = useLatest(openAt)

  useEffect(() => {
    if (!open) return
    let left = false
    if (!start.quietly) setListing(NOTHING_YET)
    loadFolderCatalogs(uploadType).then(
      (result) => {
        if (left) return
        setLoaded(result)
        latestOpenAt.current(result)
      },
      (failure) => {
        if (left) return
        const error = (failure instanceof Error && failure.message) || t('aiFilm.picker.loadCatalogsFailed')
        setListing({ ...NOTHING_YET, loading: false, error })
      },
    )
    return () => {
      left = true
      request.current++
    }
  }, [open, uploadType, start, latestOpenAt, t])

  const { catalogs, sharedCatalogId } = loaded
  const folderId = place.path.at(-1)?.id ?? place.catalog.id
  const shownPlace = useLatest(place)
  return {
    catalogs,
    sharedCatalogId,
    ...place,
    folderId,
    inBusinessFolder: businessFolders.has(folderId),
    listing,
    async reload(quietly = false) {
      if (shownPlace.current !== NOWHERE) await load(shownPlace.current, quietly)
      else setStart({ quietly })
    },
    chooseCatalog(id: number) {
      const node = findCatalogNode(catalogs, id)
      if (node && id !== place.catalog.id) switchCatalog(node)
    },
    openFolder(folder: CloudItem) {
      keepProject(findCatalogNode(catalogs, folder.id))
      noteBusinessFolder(catalogs, folder)
      goTo({ ...place, path: [...place.path, crumbOf(folder)] })
    },
    goToCrumb(index: number) {
      const path = place.path.slice(0, index + 1)
      keepProject(findCatalogNode(catalogs, path.at(-1)?.id ?? 0))
      goTo({ ...place, path })
    },
    /** Shows the folder that holds an item. */
    locate({ parentId }: CloudItem) {
      const chain = findCatalogPath(catalogs, parentId || place.catalog.id)
      const [top] = chain
      if (top && top.id !== place.catalog.id) keepProject(top)
      const catalog = top ? crumbOf(top) : place.catalog
      goTo({ catalog, path: chain.length ? chain.map(crumbOf) : [catalog] })
    },
    keepCurrentProject: () => keepProject(findCatalogNode(catalogs, place.catalog.id)),
    location: () => {
      const node = findCatalogNode(catalogs, place.catalog.id)
      return {
        catalogId: place.catalog.id,
        catalogName: place.catalog.name,
        projectId: node ? catalogProjectId(node) : 0,
      }
    },
  }
}
