// Why a file is not seen or heard, as far as the browser tells.

export type FailureReason = 'missing' | 'format' | 'slow'

export interface MediaFailure {
  /** Of the clip. */
  id: string
  kind: 'video' | 'voice' | 'music'
  name?: string
  reason: FailureReason
}

const HTTP_STATUS = /^[45]\d\d\b/
const UNREADABLE = /DEMUXER|DECODE|PIPELINE_ERROR_(?!NETWORK|READ)|no supported streams|Format error/i

export function failureReasonOf({ error }: HTMLMediaElement): FailureReason {
  const { code, message = '' } = error ?? {}
  if (code === MediaError.MEDIA_ERR_DECODE) return 'format'
  return !HTTP_STATUS.test(message) && UNREADABLE.test(message) ? 'format' : 'missing'
}

/** Of a file that could not be opened: links and lines recover, so it is tried again before it counts as failed. */
export const RETRY_DELAYS_MS = [400, 1200]
