import { objects } from '../../../bridge/objects'
import { handle, type Send } from '../../core/channels'
import { cancelRemake, runRemake } from './remake'

const { remake } = objects

export function registerRemakePipelineIpc(send: Send): void {
  handle(remake.run, (_page, source) => runRemake(source, (progress) => send(remake.onProgress, progress)))
  handle(remake.cancel, () => {
    cancelRemake()
    return { ok: true }
  })
}
