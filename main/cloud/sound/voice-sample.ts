import path from 'node:path'
import { defaultError } from '../../../common/errors'
import { postJson } from '../../core/backend-client'
import { putLocalFile } from '../../core/presigned-put'
import { probeMedia } from '../../media/probe'
import { extensionOf, mediaKindOf } from '../media-kinds'
import { USER_VOICE_API } from '../paths'
import { toMp3 } from './to-mp3'

const FURTHER_EXTENSIONS = ['pcm', 'wmv', 'rm', 'rmvb']
const [SHORTEST, LONGEST] = [10, 60]

export function assertVoiceSource(filePath: string): void {
  const kind = mediaKindOf(filePath)
  const known = kind === 'video' || kind === 'audio' || FURTHER_EXTENSIONS.includes(extensionOf(filePath))
  if (!known) throw defaultError('仅支持音频或视频文件')
}

/** Writes the file's sound as a mono MP3 and answers its length in seconds, which must suit the cloning. */
export async function makeVoiceSample(sourcePath: string, outputPath: string): Promise<number> {
  await toMp3(sourcePath, outputPath)
  const { duration } = await probeMedia(outputPath)
  // An MP3 is some hundredths longer than its source.
  const shown = duration.toFixed(1)
  if (Number(shown) < SHORTEST || Number(shown) > LONGEST)
    throw defaultError(`参考音需 10–60 秒（当前 ${shown} 秒），推荐 10–15 秒`)
  return duration
}

/** Answers the sample's key in the storage, which speech synthesis takes as a voice. */
export async function uploadVoiceSample(filePath: string, onProgress: (fraction: number) => void): Promise<string> {
  const ext = path.extname(filePath).slice(1)
  const place = await postJson<{ method?: string; uploadUrl?: string; objectKey?: string } | null>(
    USER_VOICE_API.uploadCredential,
    { ext },
  )
  if (!place?.uploadUrl || !place.objectKey) throw defaultError('上传凭证无效')
  await putLocalFile(place.uploadUrl, place.method || 'PUT', filePath, {
    onProgress: (sent, total) => onProgress(sent / total),
  })
  return place.objectKey
}
