import { coerceErrorText } from '../../../common/errors'

/** The text of a failed bridge call for a message template: the backend's own message where it holds one. */
export function stripRemoteErrorPrefix(failure: unknown): string {
  const text = coerceErrorText(failure).trim()
  const [, business] = /ApiError:(.*\S.*)$/.exec(text) ?? []
  return (business ?? text.replace(/^Error invoking remote method '[^']*':/, '')).trim()
}
