// Shots of a task's source video as files in the drive.

import path from 'node:path'
import { objects } from '../../../bridge/objects'
import { defaultError } from '../../../common/errors'
import type { CloudItem } from '../../../common/records/cloud'
import type { OriginalClipsProgress, OriginalClipsRequest } from '../../../common/records/remix'
import { positiveId } from '../../cloud/ids'
import { uploadOneFile } from '../../cloud/upload/upload-file'
import { handle, type Send } from '../../core/channels'
import { reasonOf } from '../../core/failures'
import { ensureMediaCached } from '../../media/media-cache'
import { probeMedia } from '../../media/probe'
import { inWorkFolder } from '../../media/work-folders'
import { cutVideo } from '../cut-video'
import { planClips } from './clip-plan'

const { remix } = objects
const MATERIALS = 1
const DOWNLOADED_PERCENT = 15
const CLIPS_PERCENT = 70

export function registerRemixClipExportIpc(send: Send): void {
  handle(remix.saveOriginalVideoClips, (_page, request) =>
    saveOriginalClips(request, (progress) => send(remix.onSaveOriginalVideoClipsProgress, progress)),
  )
}

async function saveOriginalClips(
  request: OriginalClipsRequest,
  onProgress: (progress: OriginalClipsProgress) => void,
): Promise<{ items: CloudItem[]; errors: string[] }> {
  const parentId = positiveId(request?.parentId, '请选择项目')
  const { taskId, videoUrl, clips } = request
  if (!videoUrl) throw defaultError('原视频不存在，无法保存')
  if (!Array.isArray(clips) || !clips.length) throw defaultError('请选择要保存的分镜片段')

  const place = { index: 0, total: clips.length, sort: 0 }
  const download = (fraction: number) =>
    onProgress({ taskId, phase: 'downloading', percent: Math.round(fraction * DOWNLOADED_PERCENT), ...place })
  download(0)
  const materialId = taskId > 0 ? `remix-original-${taskId}` : 'remix-original'
  const { filePath: source } = await ensureMediaCached({ materialId, url: videoUrl, name: '原视频' }, download)
  const probe = await probeMedia(source).catch(() => undefined)
  if (!probe?.hasVideo || !probe.duration) throw defaultError('原视频无法解析，请重新选择')
  const plan = planClips(request, probe.duration)
  if (!plan.length) throw defaultError('所选分镜没有可截取的片段')

  const items: CloudItem[] = []
  const errors: string[] = []
  for (const [done, { fileName, sort, startSec, lengthSec }] of plan.entries()) {
    const report = (phase: 'cutting' | 'uploading', position: number) => {
      const percent = DOWNLOADED_PERCENT + Math.round((position / plan.length) * CLIPS_PERCENT)
      onProgress({ taskId, phase, percent, index: done + 1, total: plan.length, sort })
    }
    try {
      const item = await inWorkFolder(async (folder) => {
        const output = path.join(folder, 'clip.mp4')
        report('cutting', done)
        await cutVideo({ source, probe, output, startSec, lengthSec })
        report('uploading', done + 0.5)
        const file = { path: output, name: fileName }
        return (await uploadOneFile({ file, uploadType: MATERIALS, parentId, moderate: false })).item
      })
      items.push(item)
    } catch (failure) {
      errors.push(`${fileName}: ${reasonOf(failure)}`)
    }
  }
  onProgress({ taskId, phase: 'done', percent: 100, index: 0, total: plan.length, sort: 0 })
  return { items, errors }
}
