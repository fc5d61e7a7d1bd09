// What a failure's own words say about the next try.

const SIGNATURE = /code signature|did not pass validation|指定的代码要求|designated requirement/i
const DAMAGE = /sha512|checksum|代码不含资源/i
const PASSING = new RegExp(
  [
    'socket hang up',
    'ECONNRESET',
    'ETIMEDOUT',
    'ENOTFOUND',
    'EAI_AGAIN',
    'EPIPE',
    'ENOENT',
    'No such file',
    'timeout',
    'RequestTimeout',
    'ConnectionTimeout',
    'NetworkingError',
    'Failed to upload some parts',
    'ERR_UPDATER_ZIP_FILE_NOT_FOUND',
    '404',
    // As the download of this application says it.
    'fetch failed',
    'terminated',
    '超时',
    '没有响应',
    '不完整',
  ].join('|'),
  'i',
)

/** The stored package is damaged and must go. */
export const isCacheCorruptionError = (message: string): boolean => !SIGNATURE.test(message) && DAMAGE.test(message)

/** It may work by itself a little later. */
export const isRetryableUpdateError = (message: string): boolean =>
  !SIGNATURE.test(message) && (DAMAGE.test(message) || PASSING.test(message))
