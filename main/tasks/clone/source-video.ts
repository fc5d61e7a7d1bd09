import path from 'node:path'
import { defaultError } from '../../../common/errors'
import { reasonOf } from '../../core/failures'
import { safeFileName } from '../../core/safe-name'
import { downloadFile } from '../../media/download'
import type { MediaProbe } from '../../media/probe'

export const MAX_SEGMENT_BYTES = 100 * 1024 ** 2
export const MATERIALS = 1
const [SHORTEST, LONGEST] = [4, 60]
export const SOURCE_SECONDS = `${SHORTEST}-${LONGEST}秒`

/** Reference videos may last 4 to 60 seconds, rounded as the pages show them. */
export const hasSourceLength = ({ duration }: MediaProbe): boolean =>
  Math.round(duration) >= SHORTEST && Math.round(duration) <= LONGEST

export async function downloadSourceVideo(url: string, target: string, name?: string): Promise<void> {
  try {
    await downloadFile(url, target, { name })
  } catch (failure) {
    const reason = reasonOf(failure)
    throw defaultError(reason.startsWith('下载失败') ? `原视频${reason}` : reason)
  }
}

/** The file's name in a web address, safe as a local one; "" where it has none. */
export function fileNameIn(url: string): string {
  try {
    return safeFileName(decodeURIComponent(path.posix.basename(new URL(url).pathname)), '')
  } catch {
    return ''
  }
}
