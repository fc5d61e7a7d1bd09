const TAG = '[appUpdate]'

export const log = (...words: unknown[]): void => console.log(TAG, ...words)
export const warn = (...words: unknown[]): void => console.warn(TAG, ...words)

/** Why something failed, as systems and programs say it: for the log, and to judge by. Users are told `reasonOf`. */
export function formatError(failure: unknown): string {
  if (failure === undefined || failure === null) return '未知错误'
  if (!(failure instanceof Error)) return String(failure)
  const { message, name, cause, code } = failure as NodeJS.ErrnoException
  const text = message || (typeof code === 'string' ? code : name)
  // "fetch failed" alone tells nothing.
  return cause === undefined ? text : `${text}: ${formatError(cause)}`
}
