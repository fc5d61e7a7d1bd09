import { objects } from '../../../bridge/objects'
import type { PhaseProgress } from '../../../common/records/core'
import { handle, type Send } from '../../core/channels'
import { reasonOf } from '../../core/failures'
import { pickAvFiles } from '../pick-files'
import { uploadLinkedMusic, uploadLocalMusic } from './music-upload'

const { musicUpload } = objects

/** The requests of the `musicUpload` object. */
export function registerMusicUploadIpc(send: Send): void {
  const onProgress = (progress: PhaseProgress) => send(musicUpload.onProgress, progress)
  const logged = async <T>(title: string, work: Promise<T>): Promise<T> => {
    send(musicUpload.onLog, { level: 'info', text: title })
    work.catch((failure) => send(musicUpload.onLog, { level: 'error', text: reasonOf(failure) }))
    return work
  }
  handle(musicUpload.pickLocals, async () => ({
    paths: (await pickAvFiles('选择音频或视频文件', '音视频', true)).map(({ path }) => path),
  }))
  handle(musicUpload.fromLocal, (_page, request) =>
    logged('上传本地音乐', uploadLocalMusic({ ...request, onProgress })),
  )
  handle(musicUpload.fromLink, async (_page, request) => ({
    item: await logged('上传链接音乐', uploadLinkedMusic({ ...request, onProgress })),
  }))
}
