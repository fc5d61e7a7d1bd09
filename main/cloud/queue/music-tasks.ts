import path from 'node:path'
import { defaultError } from '../../../common/errors'
import type { MusicBatchRequest } from '../../../common/records/cloud'
import { uploadLinkedMusic, uploadLocalMusic } from '../sound/music-upload'
import type { NewTask, Run } from './task-manager'

const SHOWN_LINK_CHARS = 36

/** One task for each link, and one for all local files together. */
export function musicTasks({ links = [], paths = [], vocalSeparate, parentId }: MusicBatchRequest): NewTask[] {
  const meta = { uploadType: 4, parentId } as const
  const target = ({ report, isCancelled }: Run) => ({
    parentId,
    vocalSeparate,
    isCancelled,
    outlastsOutages: true,
    onProgress: ({ percent, label }: { percent: number; label: string }) => report(percent, label),
  })
  const linked = links.map((url): NewTask => {
    const shown = url.length > SHOWN_LINK_CHARS ? `${url.slice(0, SHOWN_LINK_CHARS)}…` : url
    const work = async (run: Run) => ({ cloudFileId: (await uploadLinkedMusic({ ...target(run), url })).id })
    return { kind: 'music-link', title: `链接音乐 · ${shown}`, meta, work }
  })
  if (!paths.length) return linked
  const name = paths.length === 1 ? ` · ${path.basename(paths[0] ?? '')}` : `（${paths.length} 个）`
  const work = async (run: Run) => {
    const { items, errors } = await uploadLocalMusic({ ...target(run), paths })
    if (errors.length) throw defaultError(errors.join('；'))
    return { cloudFileId: items[0]?.id }
  }
  return [...linked, { kind: 'music-local', title: `本地音乐${name}`, meta, work }]
}
