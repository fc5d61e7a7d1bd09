import { useEffect, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { type CatalogNode, findCatalogNode } from '../../catalog/catalog-tree'
import { type CatalogLoadResult, loadFolderCatalogs } from '../../catalog/load-catalogs'
import { useFolderListing } from '../../material/use-folder-listing'
import { useFolderRefresh } from '../materials/use-folder-refresh'
import { useFolderPath } from '../use-folder-path'
import { AUDIO_UPLOAD_TYPE } from './audio-items'

/** Where My audio opens: in the task's project, the shared catalog or the first project. */
const firstCatalog = ({ catalogs, sharedCatalogId }: CatalogLoadResult, projectId: number): CatalogNode | undefined =>
  (projectId > 0 ? catalogs.find((node) => node.projectId === projectId) : undefined) ??
  (sharedCatalogId > 0 ? findCatalogNode(catalogs, sharedCatalogId) : undefined) ??
  catalogs.find((node) => node.projectId || node.project)

/** The user's own sounds. Each return to the panel begins at the root again. */
export function useMyAudio(active: boolean, initialCatalogId: number | undefined) {
  const { t } = useI18n()
  const { toastError } = useToast()
  const path = useFolderPath()
  const { folderId, openCatalog } = path
  const [catalogId, setCatalogId] = useState(0)
  const [catalogs, setCatalogs] = useState<readonly CatalogNode[]>([])
  const open = (node: CatalogNode) => {
    setCatalogId(node.id)
    openCatalog({ id: node.id, name: node.name || t('mixCloud.defaultCatalog') })
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: each time that the panel is shown, and for another task
  useEffect(() => {
    if (!active) return
    let left = false
    loadFolderCatalogs(AUDIO_UPLOAD_TYPE).then(
      (result) => {
        if (left) return
        setCatalogs(result.catalogs)
        const node = initialCatalogId === undefined ? undefined : firstCatalog(result, initialCatalogId)
        if (node) open(node)
      },
      (failure) => !left && toastError((failure instanceof Error && failure) || t('aiFilm.picker.loadCatalogsFailed')),
    )
    return () => {
      left = true
    }
  }, [active, initialCatalogId])

  const listing = useFolderListing(
    folderId > 0 ? { uploadType: AUDIO_UPLOAD_TYPE, folderId, mediaType: 'audio' } : null,
  )
  const { items, refresh } = listing
  useFolderRefresh(folderId, items, refresh)

  const chooseCatalog = async (id: number) => {
    const node =
      findCatalogNode(catalogs, id) ?? findCatalogNode((await loadFolderCatalogs(AUDIO_UPLOAD_TYPE)).catalogs, id)
    if (node) open(node)
  }
  return { ...path, ...listing, catalogId, chooseCatalog, setCatalogs }
}
