// Where exported films go, and when rendered ones leave the temporary folder.
import { readdir, rm, stat } from 'node:fs/promises'
import path from 'node:path'
import type { ExportCompositionsRequest } from '../../../common/records/compose'
import { desktop } from '../../core/desktop'
import { COMPOSITION_FILE_PATTERN } from '../composition-folder'
import { createExportFolder, createUniqueFolder, sanitizeFilename } from '../export-files'

const COMPOSITION_MAX_AGE_MS = 3 * 24 * 60 * 60 * 1000

const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim() : '')

/** Creates the folder for a batch; asks the user where no folder is named, and answers nothing when that is cancelled. */
export async function resolveCompositionsDirectory(
  request: Pick<ExportCompositionsRequest, 'outputDirectory' | 'folderName'>,
  count: number,
): Promise<string | undefined> {
  const base = trimmed(request.outputDirectory)
  const name = trimmed(request.folderName)
  if (base) return createUniqueFolder(name ? path.join(base, sanitizeFilename(name)) : base)
  const start = desktop().folders.downloads
  const chosen = await desktop().dialogs.chooseFolder({ title: '选择批量导出目录', start })
  return chosen && count > 1 ? createExportFolder(chosen) : chosen
}

/** Deletes films and covers that are three days old. Never fails. */
export async function pruneCompositionFolder(folder: string): Promise<void> {
  const names = await readdir(folder).catch(() => [])
  await Promise.all(
    names
      .filter((name) => COMPOSITION_FILE_PATTERN.test(name))
      .map(async (name) => {
        const file = path.join(folder, name)
        const found = await stat(file).catch(() => undefined)
        if (found?.isFile() && Date.now() - found.mtimeMs > COMPOSITION_MAX_AGE_MS)
          await rm(file, { force: true }).catch(() => undefined)
      }),
  )
}
