// Exported films become works of their task: they are uploaded into the drive and registered there.
import { extractErrorText } from '../../../common/errors'
import type { LocalFile } from '../../../common/records/cloud'
import { translate } from '../../i18n/translate'

/** Films for each registration. */
export const WORK_REGISTER_BATCH_SIZE = 50
const WORKS_SPACE = 2

export interface UploadedWorks {
  /** Of the files in the drive. */
  ids: number[]
  errors: string[]
}

export type WorkRegistration =
  | { ok: true; registered: number; uploadErrors: string[] }
  | { ok: false; stage: 'upload' | 'register'; message: string }

export const fileBaseName = (path: string): string => path.split(/[\\/]/).at(-1) ?? ''

/** The name is the one under which the user finds the film among his works. */
export const workFile = (path: string, name = fileBaseName(path)): LocalFile => ({ path, name })

const textOf = (failure: unknown) => extractErrorText(failure) || translate('common.unknownError')

/** Never rejects. */
export async function uploadWorks(files: LocalFile[]): Promise<UploadedWorks> {
  try {
    const answer = await window.cloud.uploadPaths({ uploadType: WORKS_SPACE, parentId: 0, files })
    if (!answer.ok) return { ids: [], errors: [textOf(answer.error)] }
    const { items, errors } = answer.data
    return { ids: items.map(({ id }) => Number(id)).filter((id) => id > 0), errors }
  } catch (failure) {
    return { ids: [], errors: [textOf(failure)] }
  }
}

/** Rejects with the first failure; batches before it stay registered. */
export async function registerWorks(taskId: number, cloudFileIds: readonly number[], signal?: AbortSignal) {
  for (let from = 0; from < cloudFileIds.length; from += WORK_REGISTER_BATCH_SIZE) {
    signal?.throwIfAborted()
    const batch = cloudFileIds.slice(from, from + WORK_REGISTER_BATCH_SIZE)
    await window.remix.createExports({ taskId, cloudFileIds: batch })
  }
}

/** Both steps, for films that are all there. Never rejects. */
export async function registerExportedWorks(taskId: number, files: LocalFile[]): Promise<WorkRegistration> {
  const { ids, errors } = await uploadWorks(files)
  if (!ids.length) return { ok: false, stage: 'upload', message: errors[0] ?? '' }
  try {
    await registerWorks(taskId, ids)
    return { ok: true, registered: ids.length, uploadErrors: errors }
  } catch (failure) {
    return { ok: false, stage: 'register', message: textOf(failure) }
  }
}
