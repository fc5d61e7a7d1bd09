// Voices and music for a replicated film.

import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { defaultError } from '../../../common/errors'
import type { CloneTrackRequest } from '../../../common/records/clone'
import type { CloudItem } from '../../../common/records/cloud'
import { positiveId } from '../../cloud/ids'
import { extensionOf } from '../../cloud/media-kinds'
import { toMp3 } from '../../cloud/sound/to-mp3'
import { uploadOneFile } from '../../cloud/upload/upload-file'
import { downloadFile } from '../../media/download'
import { fileBytes } from '../../media/file-bytes'
import { probeMedia } from '../../media/probe'
import { inWorkFolder } from '../../media/work-folders'
import { fileNameIn } from './source-video'

export const TRACK_EXTENSIONS = ['mp4', 'mov', 'webm', 'mp3', 'wav', 'm4a']
const MUSIC = 4
const KINDS = {
  voice: { label: '人声音色', seconds: [5, 60], megabytes: 10, stereo: false },
  bgm: { label: 'BGM', seconds: [1, 180], megabytes: 15, stereo: true },
} as const
type Kind = (typeof KINDS)[keyof typeof KINDS]

/** Stores the file's sound as an MP3 and answers it with its length in seconds. */
export async function importTrack(request: CloneTrackRequest): Promise<{ item: CloudItem; duration: number }> {
  const parentId = positiveId(request?.parentId, '请选择项目')
  const { sourcePath, url } = request
  const kind = KINDS[request.kind === 'bgm' ? 'bgm' : 'voice']
  if (!sourcePath && !url) throw defaultError('没有可导入的文件')
  return inWorkFolder(async (folder) => {
    const source = sourcePath || (await download(url as string, folder, kind))
    const mp3 = path.join(folder, 'track.mp3')
    const duration = await convert(source, mp3, kind)
    const file = { path: mp3, name: `${path.parse(source).name || kind.label}.mp3` }
    const { item } = await uploadOneFile({ file, uploadType: MUSIC, parentId })
    return { item, duration }
  })
}

async function download(url: string, folder: string, { label }: Kind): Promise<string> {
  const { name, ext } = path.parse(fileNameIn(url))
  const place = path.join(folder, 'source')
  await mkdir(place)
  const target = path.join(place, `${name || label}${ext && ext.length <= 6 ? ext : '.mp4'}`)
  await downloadFile(url, target)
  return target
}

async function convert(source: string, mp3: string, { label, seconds, megabytes, stereo }: Kind): Promise<number> {
  if (!TRACK_EXTENSIONS.includes(extensionOf(source)))
    throw defaultError(`${label}请使用 mp4、mov、webm、mp3、wav 或 m4a`)
  const [shortest, longest] = seconds
  const requireLength = (exact: number) => {
    const duration = Math.round(exact)
    if (duration < shortest || duration > longest) throw defaultError(`${label}时长须为 ${shortest}–${longest} 秒`)
    return duration
  }
  const { hasAudio, duration } = await probeMedia(source)
  if (!hasAudio) throw defaultError('文件里没有音轨')
  requireLength(duration)
  await toMp3(source, mp3, { stereo })
  const bytes = await fileBytes(mp3)
  if (!bytes || bytes > megabytes * 1024 ** 2) throw defaultError(`${label}不能超过 ${megabytes}MB`)
  return requireLength((await probeMedia(mp3)).duration)
}
