import { useRef, useState } from 'react'
import type { CloudItem } from '../../../../common/records/cloud'
import { useI18n } from '../../../i18n/locale'
import { type CatalogNode, FOLDER_ROLE } from '../../../library/catalog/catalog-tree'
import { VIDEO_UPLOAD_TYPE } from '../../../library/material/cloud-item'
import { useFolderListing } from '../../../library/material/use-folder-listing'
import { useFolderPath } from '../../../library/panels/use-folder-path'
import { useLatest } from '../../../ui/use-latest'

const isPlainFolder = ({ folder, folderRole, businessKind = 0 }: CloudItem) =>
  folder && folderRole !== FOLDER_ROLE.business && businessKind <= 0

/** The folder that clips are saved into: the open one, or one of those in it. */
export function useClipFolder() {
  const { t } = useI18n()
  const [projects, setProjects] = useState<readonly CatalogNode[]>([])
  const [projectId, setProjectId] = useState(0)
  const [projectError, setProjectError] = useState('')
  const [chosen, setChosen] = useState<Pick<CloudItem, 'id' | 'name'>>()
  const lastRequest = useRef(0)
  const known = useLatest(projects)
  const { crumbs, folderId, enter, goTo, openCatalog } = useFolderPath()
  const listing = useFolderListing(folderId > 0 ? { uploadType: VIDEO_UPLOAD_TYPE, folderId } : null)

  const openProject = async (id: number) => {
    const request = ++lastRequest.current
    setProjectId(id)
    setProjectError('')
    setChosen(undefined)
    openCatalog({ id: 0, name: '' })
    const answer = await window.cloud
      .materialProjectRoots({ projectId: id })
      .catch((failure: Error) => ({ ok: false as const, error: failure.message }))
    if (request !== lastRequest.current) return
    const { videoFolderId = 0 } = answer.ok ? answer.data : {}
    if (!answer.ok) setProjectError(answer.error || t('easyMix.clipSave.dialog.loadFailed'))
    else if (videoFolderId <= 0) setProjectError(t('easyMix.clipSave.dialog.needVideoFolder'))
    else openCatalog({ id: videoFolderId, name: known.current.find((project) => project.id === id)?.name ?? '' })
  }
  const error = projectError || listing.error
  const isLoading = !error && (folderId <= 0 || listing.loading)
  const targetId = chosen?.id ?? folderId
  return {
    projectId,
    setProjects,
    openProject,
    crumbs,
    folderId,
    folders: listing.items.filter(isPlainFolder),
    refresh: listing.refresh,
    error,
    isLoading,
    retry: () => (projectError ? void openProject(projectId) : listing.reload()),
    chosenId: chosen?.id,
    choose: setChosen,
    enter: (folder: CloudItem) => {
      setChosen(undefined)
      enter(folder)
    },
    goTo: (index: number) => {
      setChosen(undefined)
      goTo(index)
    },
    /** Nothing while it is not known where clips would go. */
    target:
      targetId > 0 && !isLoading && !error
        ? { id: targetId, path: [...crumbs, ...(chosen ? [chosen] : [])].map(({ name }) => name).join(' / ') }
        : undefined,
  }
}
