import { extractErrorText } from '../../../../common/errors'
import type { IpcResult } from '../../../../common/result'
import type { I18nKey } from '../../../i18n/translate'
import { translate } from '../../../i18n/translate'

/** The data of an answer. A refusal is thrown with its own text, or else with this one. */
export async function ask<Data>(answer: Promise<IpcResult<Data>>, fallback: I18nKey): Promise<Data> {
  const result = await answer
  if (result.ok) return result.data
  throw new Error(result.error || translate(fallback))
}

/** What a failure says itself, or else this text. */
export const reasonOf = (failure: unknown, fallback: I18nKey): string =>
  extractErrorText(failure) || translate(fallback)
