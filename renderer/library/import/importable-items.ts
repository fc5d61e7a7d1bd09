/*
 * Decides which cloud items an import list shows and which of them can be chosen.
 */
import type { CloudItem } from '../../../common/records/cloud'
import { FOLDER_ROLE } from '../catalog/catalog-tree'
import { cloudItemToMaterialPayload, isVideoFile } from '../material/cloud-item'

/** Folders of task outputs hold films, not material. */
const isOutputFolder = ({ folder, folderRole, businessItemCount }: CloudItem): boolean =>
  folder && (folderRole === FOLDER_ROLE.business || typeof businessItemCount === 'number')

export const isListed = (item: CloudItem): boolean => (item.folder ? !isOutputFolder(item) : isVideoFile(item))

/**
 * A video that yields no payload stays listed but can't be chosen; a folder is exempt from that
 * check.
 */
export const isSelectable = (item: CloudItem): boolean =>
  isListed(item) && (item.folder || cloudItemToMaterialPayload(item) !== undefined)
