import { objects } from '../../bridge/objects'
import { handle, sendTo } from '../core/channels'
import { desktop } from '../core/desktop'
import { dialogs } from '../core/dialogs'
import { reasonOf } from '../core/failures'
import { checkMediaUsable } from './check-media'
import { cleanupCompositions, downloadCompositions, saveComposition } from './composition-files'
import { ensureMediaCached } from './media-cache'
import { openPath } from './open-path'
import { registerRenderRequests } from './render/render-ipc'

const MAX_CHECKED_ITEMS = 2000
const { timeline } = objects

async function exportDirectory({ pick, defaultPath }: { pick: boolean; defaultPath?: string }) {
  const { downloads } = desktop().folders
  if (!pick) return { ok: true as const, directory: downloads }
  const start = typeof defaultPath === 'string' && defaultPath.trim() ? defaultPath : downloads
  const chosen = await dialogs.chooseFolder({ title: '选择保存路径', start })
  return chosen
    ? { ok: true as const, directory: chosen }
    : { ok: false as const, cancelled: true as const, directory: start }
}

async function cacheMedia(request: { materialId: string; url: string }) {
  if (!request?.materialId || !request.url) return { ok: false as const, error: '素材缓存参数不完整' }
  try {
    return { ok: true as const, ...(await ensureMediaCached(request)) }
  } catch (failure) {
    return { ok: false as const, error: reasonOf(failure) }
  }
}

/** The requests of the `timeline` object, its cover frames aside. */
export function registerTimelineRenderIpc(): void {
  handle(timeline.checkMedia, async (_page, request) => {
    const items = Array.isArray(request?.items) ? request.items.slice(0, MAX_CHECKED_ITEMS) : []
    return { ok: true, items: await checkMediaUsable(items) }
  })
  // `defaultExportDirectory` and `pickExportDirectory` share this channel.
  handle(timeline.pickExportDirectory, (_page, request) => exportDirectory(request))
  handle(timeline.cacheMedia, (_page, request) => cacheMedia(request))
  handle(timeline.openPath, (_page, request) => openPath(request?.path))
  handle(timeline.saveComposition, (_page, request) => saveComposition(request))
  handle(timeline.downloadCompositions, (page, request) =>
    downloadCompositions(request, (progress) => sendTo(page, timeline.onDownloadProgress, progress)),
  )
  handle(timeline.cleanupCompositions, async (_page, request) => ({
    ok: true,
    removed: await cleanupCompositions(request?.filePaths),
  }))
  registerRenderRequests()
}
