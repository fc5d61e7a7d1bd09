import path from 'node:path'
import { defaultError } from '../../../common/errors'
import type { LocalFile } from '../../../common/records/cloud'
import type { PhaseProgress } from '../../../common/records/core'
import { registerEasyMixMedia } from '../../media/local-media'
import { probeMedia } from '../../media/probe'
import { toMp3 } from '../sound/to-mp3'
import { assertVoiceSource, makeVoiceSample, uploadVoiceSample } from '../sound/voice-sample'
import { fingerprintOf, keepFile } from './kept-files'

const SOUNDS = 'easy-mix-audio'
type OnProgress = (progress: PhaseProgress) => void

/** Background music from a film or sound file. */
export async function importBgm({ path: source, name }: LocalFile, onProgress: OnProgress) {
  if (!source) throw defaultError('未选择文件')
  onProgress({ percent: 10, label: '提取音频…', phase: 'extract' })
  const id = `local-${await fingerprintOf(source)}`
  const filePath = await keepFile(SOUNDS, `${id}.mp3`, (draft) => toMp3(source, draft, { stereo: true }))
  onProgress({ percent: 80, label: '读取时长…', phase: 'probe' })
  const { duration } = await probeMedia(filePath)
  const playUrl = registerEasyMixMedia(id, filePath)
  onProgress({ percent: 100, label: '导入完成', phase: 'done' })
  return { id, name: path.parse(name || source).name, playUrl, durationSeconds: duration, path: filePath }
}

/** A voice sample for speech synthesis. It lies in the storage afterwards; no voice of the user's is created. */
export async function importVoice({ path: source, name }: LocalFile, onProgress: OnProgress) {
  if (!source) throw defaultError('未选择参考音文件')
  assertVoiceSource(source)
  onProgress({ percent: 15, label: '提取音频…', phase: 'extract' })
  const id = `voice-${await fingerprintOf(source)}`
  const filePath = await keepFile(SOUNDS, `${id}.mp3`, async (draft) => void (await makeVoiceSample(source, draft)))
  const { duration } = await probeMedia(filePath)
  const ossKey = await uploadVoiceSample(filePath, (fraction) =>
    onProgress({ percent: Math.floor(40 + fraction * 55), label: '上传参考音…', phase: 'upload' }),
  )
  const previewUrl = registerEasyMixMedia(id, filePath)
  onProgress({ percent: 100, label: '导入完成', phase: 'done' })
  const label = path.parse(name || source).name
  return { id, name: label, ossKey, previewUrl, durationSeconds: duration, path: filePath }
}
