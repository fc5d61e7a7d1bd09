import path from 'node:path'
import { defaultError } from '../../../common/errors'
import type { CloudItem } from '../../../common/records/cloud'
import { positiveId } from '../../cloud/ids'
import { uploadLocalFiles } from '../../cloud/upload/upload-files'
import { fetchWatermarkFree } from '../../links/fetch-watermark-free'
import { probeFilm } from '../../media/probe-film'
import { inWorkFolder } from '../../media/work-folders'
import { cutVideo } from '../cut-video'
import { SEGMENT_SEC } from './segment-plan'
import { hasSourceLength, MATERIALS, MAX_SEGMENT_BYTES, SOURCE_SECONDS } from './source-video'

/** How much longer than one segment a video may be to lose its end instead of being split. */
const TRIMMED_SEC = 1

/** Brings the video behind a share link into the drive as a reference video. */
export async function sourceFromLink(request: {
  parentId: number
  url: string
}): Promise<{ item: CloudItem; duration: number }> {
  const parentId = positiveId(request?.parentId, '请选择项目')
  if (!request.url?.trim()) throw defaultError('请先粘贴抖音链接')
  return inWorkFolder(async (folder) => {
    const { videoPath } = await fetchWatermarkFree(request.url, { folder })
    const probe = await probeFilm(videoPath)
    if (!hasSourceLength(probe)) throw defaultError(`该视频时长过长/短，请提供${SOURCE_SECONDS}的视频`)
    const trimmed = probe.duration > SEGMENT_SEC && probe.duration - SEGMENT_SEC <= TRIMMED_SEC
    const filePath = trimmed ? path.join(folder, 'trimmed.mp4') : videoPath
    if (trimmed) await cutVideo({ source: videoPath, probe, output: filePath, startSec: 0, lengthSec: SEGMENT_SEC })

    const stamp = new Date().toISOString().replace(/\D/g, '').slice(0, 14)
    const { items, errors } = await uploadLocalFiles({
      uploadType: MATERIALS,
      parentId,
      files: [{ path: filePath, name: `抖音复刻_${stamp}${path.extname(filePath)}` }],
      limits: { video: MAX_SEGMENT_BYTES },
      moderate: false,
    })
    if (!items[0]) throw defaultError(errors.join('；') || '参考视频上传失败')
    return { item: items[0], duration: trimmed ? SEGMENT_SEC : probe.duration }
  })
}
