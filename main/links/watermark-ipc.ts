import { objects } from '../../bridge/objects'
import { handle, type Send } from '../core/channels'
import { fetchWatermarkFree } from './fetch-watermark-free'

const { watermark } = objects

export function registerWatermarkIpc(send: Send): void {
  handle(watermark.run, (_page, request) =>
    fetchWatermarkFree(request?.url, {
      withAssets: true,
      onProgress(progress) {
        send(watermark.onProgress, progress)
        send(watermark.onLog, { level: 'info', text: progress.label })
      },
    }),
  )
}
