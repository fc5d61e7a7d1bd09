// Where exported films go.

import path from 'node:path'
import type { ExportCompositionsRequest } from '../../../common/records/compose'
import { trimmed } from '../../../common/values'
import { desktop } from '../../core/desktop'
import { dialogs } from '../../core/dialogs'
import { createExportFolder, createUniqueFolder, sanitizeFilename } from '../export-files'

/** Creates the folder for a batch; asks the user where no folder is named, and answers nothing when that is cancelled. */
export async function resolveCompositionsDirectory(
  request: Pick<ExportCompositionsRequest, 'outputDirectory' | 'folderName'>,
  count: number,
): Promise<string | undefined> {
  const base = trimmed(request.outputDirectory)
  const name = trimmed(request.folderName)
  if (base) return createUniqueFolder(name ? path.join(base, sanitizeFilename(name)) : base)
  const start = desktop().folders.downloads
  const chosen = await dialogs.chooseFolder({ title: '选择批量导出目录', start })
  return chosen && count > 1 ? createExportFolder(chosen) : chosen
}
