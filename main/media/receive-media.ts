import { defaultError } from '../../common/errors'
import { rememberChosen } from '../core/chosen-files'
import { type ReceiveOptions, receiveFile } from '../core/receive-file'
import { isWhole, probeRich } from './probe'

/** As `receiveFile`. Of an answer without a length only a film itself tells whether all of it has come. */
export async function receiveMedia(url: string, target: string, options: ReceiveOptions): Promise<number> {
  let toldSize = 0
  const onProgress = (received: number, total: number) => {
    toldSize = total
    options.onProgress?.(received, total)
  }
  const size = await receiveFile(url, target, { ...options, onProgress })
  if (toldSize) return size
  // It may lie in any folder of the user's.
  rememberChosen([target])
  const formatName = await probeRich(target).then(
    (probe) => probe.formatName,
    // No film at all, which is for others to judge.
    () => '',
  )
  if (!(await isWhole(target, formatName))) throw defaultError(options.texts.incomplete)
  return size
}
