import { objects } from '../../../bridge/objects'
import { handle, type Send } from '../../core/channels'
import { onUserChange } from '../../core/session'
import { cancelRemake, runRemake } from './remake'

const { remake } = objects

export function registerRemakePipelineIpc(send: Send): void {
  handle(remake.run, (_page, source) => runRemake(source, (progress) => send(remake.onProgress, progress)))
  // What waits for the network would go on in the name of whoever logs in next.
  onUserChange(cancelRemake)
  handle(remake.cancel, () => {
    cancelRemake()
    return { ok: true }
  })
}
