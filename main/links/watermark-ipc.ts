import { objects } from '../../bridge/objects'
import { handle, type Send } from '../core/channels'
import { fetchWatermarkFree } from './fetch-watermark-free'

const { watermark } = objects

export function registerWatermarkIpc(send: Send): void {
  handle(watermark.run, async (_page, request) => {
    const { title: _title, ...video } = await fetchWatermarkFree(request?.url, {
      withAssets: true,
      onProgress(progress) {
        send(watermark.onProgress, progress)
        send(watermark.onLog, { level: 'info', text: progress.label })
      },
    })
    return video
  })
}
