import type { BrowseQuery, CloudItem } from '../../../../common/records/cloud'
import type { IpcResult } from '../../../../common/result'
import type { CloudTreeNode, DriveSpace } from './cloud-tree'
import { type ListAnswer, PAGE_SIZE } from './remote-list'

/** "all" is where a window begins; none of the tabs stands for it. */
export type DriveTab = 'all' | 'video' | 'music' | 'image'

const TAB_SPACES = { all: 1, video: 1, music: 4, image: 6 } as const satisfies Record<DriveTab, DriveSpace>
const SPACE_TABS = { 1: 'video', 4: 'music', 6: 'image' } as const satisfies Record<DriveSpace, DriveTab>
const MEDIA_TYPES = { all: 'all', video: 'video', music: 'audio', image: 'image' } as const

export interface FolderPlace {
  projectId: number
  folderId: number
  uploadType: DriveSpace
  /** From the project's own folder to the open one. */
  crumbs: readonly { id: number; name: string }[]
}

export interface ListingQuery {
  /** null for the files of the whole drive. */
  place: FolderPlace | null
  tab: DriveTab
  keyword: string
  page: number
}

/**
 * The folder that a row stands for under a tab. Where the row has none there, its own space is shown: a folder of
 * pictures would look empty among the videos.
 */
export function placeOfRow(path: readonly CloudTreeNode[], wanted: DriveTab): Pick<ListingQuery, 'place' | 'tab'> {
  const [project] = path
  const row = path.at(-1)
  if (!row || !project) return { place: null, tab: wanted }
  const tab = wanted !== 'all' && row.folderIds[TAB_SPACES[wanted]] ? wanted : SPACE_TABS[row.uploadType]
  const uploadType = TAB_SPACES[tab]
  const crumbs = path.map(({ id, name, folderIds }) => ({ id: folderIds[uploadType] ?? id, name }))
  const place = { projectId: project.projectId ?? 0, folderId: crumbs.at(-1)?.id ?? row.id, uploadType, crumbs }
  return { place, tab }
}

function dataOf<Data>(answer: IpcResult<Data>): Data {
  if (!answer.ok) throw new Error(answer.error)
  return answer.data
}

export async function requestListing({ place, tab, keyword, page }: ListingQuery): Promise<ListAnswer<CloudItem>> {
  const common: Pick<BrowseQuery, 'keyword'> & { sortField: 'default'; sortOrder: 'desc'; page: number; size: number } =
    { sortField: 'default', sortOrder: 'desc', page, size: PAGE_SIZE, ...(keyword && { keyword }) }
  const mediaType = MEDIA_TYPES[tab]
  const { items, fileCount } = place
    ? dataOf(
        await window.cloud.browse({ uploadType: place.uploadType, folderId: place.folderId, mediaType, ...common }),
      )
    : dataOf(await window.cloud.allFiles({ mediaType, ...common }))
  return { items, total: fileCount }
}
