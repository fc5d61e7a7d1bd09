// Why something failed, in the user's words. Systems, networks and programs have their own, which help nobody.
import { NETWORK_FLUCTUATION_MSG, toUserFacingErrorMessage } from '../../common/errors'

export const DISK_FULL = '磁盘空间不足，请清理磁盘后重试'
const NO_RIGHT = '没有读写权限，请检查权限或换一个位置'
const TEXT_OF_CODE: Record<string, string> = {
  ENOSPC: DISK_FULL,
  EDQUOT: DISK_FULL,
  EACCES: NO_RIGHT,
  EPERM: NO_RIGHT,
  EROFS: NO_RIGHT,
  ENOENT: '本地文件不存在',
  ENAMETOOLONG: '名称过长，请换一个短一些的名称',
  EBUSY: '文件正被其他程序占用',
  ECONNRESET: NETWORK_FLUCTUATION_MSG,
  EPIPE: NETWORK_FLUCTUATION_MSG,
  // While the computer goes from one network to another.
  ECONNABORTED: NETWORK_FLUCTUATION_MSG,
  ENETDOWN: NETWORK_FLUCTUATION_MSG,
  ENETUNREACH: NETWORK_FLUCTUATION_MSG,
  EHOSTUNREACH: NETWORK_FLUCTUATION_MSG,
  EAI_AGAIN: NETWORK_FLUCTUATION_MSG,
}
/** FFmpeg, `fetch` and the platform tell a cause only in words. */
const TEXT_OF_MESSAGE: [RegExp, string][] = [
  [/No space left on device/, DISK_FULL],
  [/^(?:terminated|fetch failed)$/, NETWORK_FLUCTUATION_MSG],
  [/No such file or directory/, '本地文件不存在'],
  [/does not contain any stream/, '文件里没有音轨'],
  [/^ff(?:mpeg|probe) 退出码/, '无法处理该文件，它可能已损坏或格式不受支持'],
  [/^The dialog could not be shown/, '系统对话框无法打开，请重启应用后重试'],
  // Whatever else a disk can say: "EIO: i/o error, write".
  [/^[A-Z]+: .+, [a-z]+\b/, '无法读写文件，请重试或换一个位置'],
]

function knownReason(failure: unknown): string | undefined {
  if (!(failure instanceof Error)) return
  const { code = '', message } = failure as NodeJS.ErrnoException
  return TEXT_OF_CODE[code] ?? TEXT_OF_MESSAGE.find(([pattern]) => pattern.test(message))?.[1]
}

export const reasonOf = (failure: unknown, fallback?: string): string =>
  knownReason(failure) ?? toUserFacingErrorMessage(failure, fallback)

/** For failures that go on to callers of their own; an unknown one stays as it is. */
export function describeFailure(failure: unknown): unknown {
  const text = knownReason(failure)
  return text ? new Error(text, { cause: failure }) : failure
}
