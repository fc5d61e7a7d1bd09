import { extractErrorText, formatAppErrorMessage } from '../../../common/errors'

/** What a failure says itself, or else what was tried. */
export const failureText = (failure: unknown, fallback: string): string =>
  extractErrorText(failure) ? formatAppErrorMessage(failure) : fallback
