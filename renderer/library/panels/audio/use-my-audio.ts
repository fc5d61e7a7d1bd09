import { useEffect, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useLatest } from '../../../ui/use-latest'
import { type CatalogNode, findCatalogNode } from '../../catalog/catalog-tree'
import type { CatalogLoadResult } from '../../catalog/load-catalogs'
import { useFolderListing } from '../../material/use-folder-listing'
import { useFolderRefresh } from '../materials/use-folder-refresh'
import { useFolderPath } from '../use-folder-path'
import { useKnownCatalogs } from '../use-known-catalogs'
import { AUDIO_UPLOAD_TYPE } from './audio-items'

/** Where My audio opens: in the task's project, the shared catalog or the first project. */
const firstCatalog = ({ catalogs, sharedCatalogId }: CatalogLoadResult, projectId: number): CatalogNode | undefined =>
  (projectId > 0 ? catalogs.find((node) => node.projectId === projectId) : undefined) ??
  (sharedCatalogId > 0 ? findCatalogNode(catalogs, sharedCatalogId) : undefined) ??
  catalogs.find((node) => node.projectId || node.project)

/** The user's own sounds. Each return to the panel begins at the root again. */
export function useMyAudio(active: boolean, pageActive: boolean, initialCatalogId: number | undefined) {
  const { t } = useI18n()
  const path = useFolderPath()
  const { folderId, crumbs, openCatalog } = path
  const shown = useLatest(crumbs)
  const [catalogId, setCatalogId] = useState(0)
  const known = useKnownCatalogs(AUDIO_UPLOAD_TYPE)
  const { hasCatalogs, hasNone, onCatalogsChange } = known
  const open = (node: CatalogNode) => {
    setCatalogId(node.id)
    openCatalog({ id: node.id, name: node.name || t('mixCloud.defaultCatalog') })
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: each time that the panel is shown, and for another task
  useEffect(() => {
    if (!active || !hasCatalogs || initialCatalogId === undefined) return
    let isLeft = false
    void known.forProject(initialCatalogId).then((catalogs) => {
      // The answer may be late: where the user has gone meanwhile, he stays.
      if (isLeft || shown.current !== crumbs) return
      const node = firstCatalog(catalogs, initialCatalogId)
      if (node) open(node)
    })
    return () => {
      isLeft = true
    }
  }, [active, initialCatalogId, hasCatalogs])

  const listing = useFolderListing(
    folderId > 0 ? { uploadType: AUDIO_UPLOAD_TYPE, folderId, mediaType: 'audio' } : null,
  )
  const { items, refresh } = listing
  useFolderRefresh(folderId, items, refresh, pageActive)

  const chooseCatalog = async (id: number) => {
    const node = await known.find(id)
    if (node) open(node)
  }
  return { ...path, ...listing, loading: listing.loading && !hasNone, catalogId, chooseCatalog, onCatalogsChange }
}
