import type { Bridge } from '../../../bridge/objects'
import { formatAppErrorMessage } from '../../../common/errors'
import type { IpcResult } from '../../../common/result'
import { translate } from '../../i18n/translate'

/** Every way for a call to go wrong ends as a refusal with a text for the user. */
export async function askImageGen<Data>(
  call: (imageGen: Bridge['imageGen']) => Promise<IpcResult<Data>>,
): Promise<IpcResult<Data>> {
  const { imageGen }: Partial<Bridge> = window
  if (!imageGen) return { ok: false, error: translate('aiImage.err.notReady') }
  try {
    return await call(imageGen)
  } catch (failure) {
    return { ok: false, error: formatAppErrorMessage(failure) }
  }
}
