import { useCallback, useEffect, useRef, useState } from 'react'
import type { CloudUploadType } from '../../../common/records/cloud'
import { useToast } from '../../ui/toast/toast'
import { useLatest } from '../../ui/use-latest'
import { type CatalogNode, collectParentCatalogIds, findCatalogNode } from './catalog-tree'
import { type CatalogLoadResult, loadFolderCatalogs, loadProjectCatalogs } from './load-catalogs'

export type CatalogStatus = 'loading' | 'ready' | 'failed'

export interface CatalogSource {
  projectMode: boolean
  folderUploadType: CloudUploadType
}
export interface CatalogChoice {
  value: number
  onChange: (id: number) => void
  autoSelectDefault: boolean
  onCatalogsChange?: (catalogs: CatalogNode[], sharedCatalogId: number) => void
}

const NOTHING: CatalogLoadResult = { catalogs: [], sharedCatalogId: 0 }

export const defaultCatalog = (catalogs: readonly CatalogNode[]): CatalogNode | undefined =>
  catalogs.find(({ shared }) => shared) ?? catalogs[0]

/** The catalog tree as last loaded; a load that fails leaves it as it is. */
export function useCatalogs({ projectMode, folderUploadType }: CatalogSource, choice: CatalogChoice) {
  const { toastError } = useToast()
  const latest = useLatest(choice)
  const [loaded, setLoaded] = useState(NOTHING)
  const [status, setStatus] = useState<CatalogStatus>('loading')
  const [expandedIds, setExpandedIds] = useState<ReadonlySet<number>>(new Set())
  const lastLoad = useRef(0)

  /** Answers the new tree; nothing when it failed or a later load took its place. */
  const load = useCallback(
    async ({ silent = false } = {}): Promise<CatalogNode[] | undefined> => {
      const turn = ++lastLoad.current
      if (!silent) setStatus('loading')
      try {
        const result = await (projectMode ? loadProjectCatalogs() : loadFolderCatalogs(folderUploadType))
        if (turn !== lastLoad.current) return
        setLoaded(result)
        setExpandedIds(new Set(collectParentCatalogIds(result.catalogs)))
        setStatus('ready')
        latest.current.onCatalogsChange?.(result.catalogs, result.sharedCatalogId)
        return result.catalogs
      } catch (failure) {
        if (silent || turn !== lastLoad.current) return
        setStatus('failed')
        toastError(failure)
      }
    },
    [projectMode, folderUploadType, latest, toastError],
  )

  const loadFirst = useCallback(
    async (quietly = false) => {
      const catalogs = (await load({ silent: quietly })) ?? []
      const { value, autoSelectDefault, onChange } = latest.current
      const fallback = defaultCatalog(catalogs)
      if (autoSelectDefault && fallback && !findCatalogNode(catalogs, value)) onChange(fallback.id)
    },
    [load, latest],
  )

  useEffect(() => {
    void loadFirst()
    return () => void lastLoad.current++
  }, [loadFirst])

  const toggle = (id: number) =>
    setExpandedIds(
      (expanded) => new Set(expanded.has(id) ? [...expanded].filter((other) => other !== id) : [...expanded, id]),
    )

  return { ...loaded, status, expandedIds, toggle, load, loadFirst }
}
