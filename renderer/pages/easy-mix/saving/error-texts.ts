import { extractErrorText } from '../../../../common/errors'
import { translate } from '../../../i18n/translate'

/** For a message with a place for the reason. */
export const userTextOf = (failure: unknown): string => extractErrorText(failure) || translate('common.unknownError')

/** What the service itself says goes before what the way to it adds. */
export function loadErrorText(failure: unknown): string {
  const text = extractErrorText(failure)
  const [, business] = /ApiError:(.*\S.*)$/s.exec(text) ?? []
  return (business ?? text).trim()
}
