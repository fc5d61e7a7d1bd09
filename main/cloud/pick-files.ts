import path from 'node:path'
import type { LocalFile } from '../../common/records/cloud'
import type { FileFilter } from '../../platform/desktop'
import { dialogs } from '../core/dialogs'
import { MEDIA_EXTENSIONS } from './media-kinds'

const AV_EXTENSIONS = [...MEDIA_EXTENSIONS.video, ...MEDIA_EXTENSIONS.audio]
const ANY_FILE: FileFilter = { name: '全部', extensions: ['*'] }

export const localFile = (filePath: string): LocalFile => ({ path: filePath, name: path.basename(filePath) })

/** Empty when the dialog was closed. */
export const pickFiles = async (options: {
  title: string
  filters: FileFilter[]
  multiple?: boolean
}): Promise<LocalFile[]> => (await dialogs.openFiles(options)).map(localFile)

/** Films and sound files first, anything else behind the second filter. */
export const pickAvFiles = (title: string, filterName: string, multiple = false): Promise<LocalFile[]> =>
  pickFiles({ title, filters: [{ name: filterName, extensions: AV_EXTENSIONS }, ANY_FILE], multiple })
