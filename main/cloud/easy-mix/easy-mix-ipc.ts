import { objects } from '../../../bridge/objects'
import { defaultError } from '../../../common/errors'
import type { PhaseProgress } from '../../../common/records/core'
import { handle, type Send } from '../../core/channels'
import { fileBytes } from '../../media/file-bytes'
import { registerEasyMixMedia, registerEasyMixMediaProtocol } from '../../media/local-media'
import { probeMedia } from '../../media/probe'
import { answerWith } from '../answer'
import { MEDIA_EXTENSIONS } from '../media-kinds'
import { pickAvFiles, pickFiles } from '../pick-files'
import { importBgm, importVoice } from './import-sound'
import { buildSprites, prepareLocalVideo, prepareLocalVideos } from './local-videos'

const { easyMix } = objects

/** The requests of the `easyMix` object, and the addresses of its local media. */
export function registerEasyMixIpc(send: Send): void {
  registerEasyMixMediaProtocol()
  registerEasyMixAudioImportIpc(send)
  const unreadable = '无法读取视频'
  handle(easyMix.prepareLocalVideo, (_page, request) =>
    answerWith(unreadable, async () => ({ video: await prepareLocalVideo(request?.id, request?.path) })),
  )
  handle(easyMix.probeLocalVideoPaths, (_page, request) =>
    answerWith(unreadable, () => prepareLocalVideos(request?.paths ?? [])),
  )
  handle(easyMix.buildSprites, (_page, request) =>
    answerWith('缩略图生成失败', () => buildSprites(request?.id, request?.path)),
  )
  handle(easyMix.pickLocalVideos, () =>
    answerWith(unreadable, async () => {
      const filters = [{ name: '视频', extensions: [...MEDIA_EXTENSIONS.video] }]
      const files = await pickFiles({ title: '选择视频', filters, multiple: true })
      const { videos } = await prepareLocalVideos(files.map(({ path }) => path))
      return { videos }
    }),
  )
}

function registerEasyMixAudioImportIpc(send: Send): void {
  const onProgress = (progress: PhaseProgress) => send(easyMix.onAudioImportProgress, progress)
  handle(easyMix.pickAvFile, (_page, options) =>
    answerWith('选择文件失败', async () => {
      const [file = null] = await pickAvFiles(options?.title || '选择视频或音频文件', '音视频')
      return { file }
    }),
  )
  handle(easyMix.importBgmFromLocal, (_page, file) => answerWith('导入BGM失败', () => importBgm(file, onProgress)))
  handle(easyMix.cloneVoiceFromLocal, (_page, file) => answerWith('音色导入失败', () => importVoice(file, onProgress)))
  handle(easyMix.registerLocalMedia, (_page, request) =>
    answerWith('注册失败', () => registerLocalMedia(request?.id, request?.path)),
  )
}

async function registerLocalMedia(id: string, path: string) {
  if (!id || !path) throw defaultError('参数无效')
  if (!(await fileBytes(path))) throw defaultError('本地文件不存在')
  const playUrl = registerEasyMixMedia(id, path)
  const { duration } = await probeMedia(path)
  return { id, path, playUrl, durationSeconds: duration }
}
