import { defaultError, NETWORK_FLUCTUATION_MSG, toUserFacingErrorMessage } from '../../common/errors'

export const CANCELLED = '已取消'
export const cancelledError = () => defaultError(CANCELLED)

const DISK_FULL = '磁盘空间不足，请清理磁盘后重试'
const TEXT_OF_CODE: Record<string, string> = {
  ENOSPC: DISK_FULL,
  EDQUOT: DISK_FULL,
  ENOENT: '本地文件不存在',
  EACCES: '没有权限读写该文件',
  EPERM: '没有权限读写该文件',
  EBUSY: '文件正被其他程序占用',
  ECONNRESET: NETWORK_FLUCTUATION_MSG,
  EPIPE: NETWORK_FLUCTUATION_MSG,
}
/** The text of `fetch` for a connection that broke inside the reply. */
const BROKEN_REPLY = 'terminated'

/** Why something failed, in the user's words. */
export function reasonOf(failure: unknown, fallback?: string): string {
  const { code, message } = failure instanceof Error ? (failure as NodeJS.ErrnoException) : {}
  // FFmpeg tells of a full disk only in its own words.
  if (message?.includes('No space left on device')) return DISK_FULL
  if (message === BROKEN_REPLY) return NETWORK_FLUCTUATION_MSG
  return TEXT_OF_CODE[code ?? ''] ?? toUserFacingErrorMessage(failure, fallback)
}

/** For requests whose failure reaches the page as it was thrown. */
export async function inUserWords<T>(work: Promise<T>): Promise<T> {
  try {
    return await work
  } catch (failure) {
    throw defaultError(reasonOf(failure))
  }
}
