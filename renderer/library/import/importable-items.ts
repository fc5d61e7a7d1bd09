import type { CloudItem } from '../../../common/records/cloud'
import { cloudItemToMaterialPayload, isVideoFile } from '../material/cloud-item'

const HIDDEN_FOLDER_ROLE = 3

/** Folders of task outputs hold films, not material. */
const isOutputFolder = ({ folder, folderRole, businessItemCount }: CloudItem): boolean =>
  folder && (folderRole === HIDDEN_FOLDER_ROLE || typeof businessItemCount === 'number')

export const isListed = (item: CloudItem): boolean => (item.folder ? !isOutputFolder(item) : isVideoFile(item))

export const isSelectable = (item: CloudItem): boolean =>
  isListed(item) && (item.folder || cloudItemToMaterialPayload(item) !== undefined)
