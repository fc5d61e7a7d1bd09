// One film into a file that the user names.
import { mkdir, rm } from 'node:fs/promises'
import { objects } from '../../../bridge/objects'
import type { Answer, ComposeProgress } from '../../../common/records/compose'
import type { ExportVariant, VariantBgmClip } from '../../../common/records/variant'
import type { Page } from '../../../platform/desktop'
import { sendTo } from '../../core/channels'
import { desktop } from '../../core/desktop'
import { dialogs } from '../../core/dialogs'
import { MP4_FILES } from '../composition-files'
import { getCompositionFolder } from '../composition-folder'
import { copyIntoPlace } from '../export-files'
import { inWorkFolder } from '../work-folders'
import { progressOf, reportsTo } from './compose-jobs'
import { RENDER_PROFILES } from './profiles'
import { renderVariant } from './render-variant'
import { FilmFonts } from './texts/film-fonts'

interface Request {
  variant: ExportVariant
  bgmClips?: VariantBgmClip[]
  filename?: string
}
interface Exported {
  filePath: string
  encoder: string
  width: number
  height: number
}

export async function exportComposition(page: Page, request: Request): Promise<Answer<Exported>> {
  const variant = request?.variant
  if (!variant?.segments?.length) return { ok: false, error: '没有可导出的成片组合' }
  const target = await dialogs.chooseSavePath({
    title: '导出高清混剪成片',
    folder: desktop().folders.downloads,
    name: request.filename || `quorix-mix-${variant.index}.mp4`,
    filters: MP4_FILES,
  })
  if (!target) return { ok: false, cancelled: true }

  await mkdir(getCompositionFolder(), { recursive: true })
  const profile = RENDER_PROFILES.export
  const send = (progress: ComposeProgress) => sendTo(page, objects.timeline.onComposeProgress, progress)
  let rendered: string | undefined
  try {
    const reports = reportsTo(variant, profile, { completed: 0, total: 1 }, send)
    const { filePath, encoder, width, height } = await inWorkFolder((fontFolder) =>
      renderVariant(variant, request.bgmClips ?? [], profile, new FilmFonts(fontFolder), reports),
    )
    rendered = filePath
    await copyIntoPlace(filePath, target)
    send(progressOf(variant, profile, { completed: 1, total: 1, seconds: variant.durationSeconds, stage: 'completed' }))
    return { ok: true, filePath: target, encoder, width, height }
  } catch (failure) {
    return { ok: false, error: failure instanceof Error ? failure.message : String(failure) }
  } finally {
    if (rendered) await rm(rendered, { force: true }).catch(() => undefined)
  }
}
