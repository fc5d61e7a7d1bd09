import { toUserFacingErrorMessage } from '../../common/errors'

export const DISK_FULL = '磁盘空间不足，请清理磁盘后重试'
const NOT_WRITABLE = '没有写入权限，请换一个保存位置'
const REASONS: Record<string, string> = {
  ENOSPC: DISK_FULL,
  EDQUOT: DISK_FULL,
  EACCES: NOT_WRITABLE,
  EPERM: NOT_WRITABLE,
  EROFS: NOT_WRITABLE,
}

/** Why a file could not be written, in the user's words; an unknown failure stays as it is. */
export function describeFileFailure(failure: unknown): unknown {
  const text = REASONS[(failure as NodeJS.ErrnoException)?.code ?? '']
  return text ? new Error(text, { cause: failure }) : failure
}

/** Likewise for a download, which may also fail on its way. */
export function describeDownloadFailure(failure: unknown): Error {
  const described = describeFileFailure(failure)
  return new Error(toUserFacingErrorMessage(described), { cause: failure })
}
