import { useCallback, useRef, useState } from 'react'
import { formatAppErrorMessage } from '../../../common/errors'
import { fetchWxQrUrl } from '../auth-store'

/** An object of its own for each answer: the provider's page has to start anew, though its address may be the same. */
export interface WxQrAddress {
  url: string
}

interface QrState {
  qr: WxQrAddress | null
  loading: boolean
  error: string
}

/** The address of the provider's login page. One that is held stays while a newer one can't be had. */
export function useWxQrUrl() {
  const [state, setState] = useState<QrState>({ qr: null, loading: false, error: '' })
  const requests = useRef(0)
  const load = useCallback(async (quietly = false) => {
    const request = ++requests.current
    const update = (change: (last: QrState) => QrState) => {
      if (request === requests.current) setState(change)
    }
    update((last) => (last.qr || quietly ? last : { ...last, loading: true, error: '' }))
    try {
      const url = await fetchWxQrUrl()
      update(() => ({ qr: { url }, loading: false, error: '' }))
    } catch (failure) {
      update(({ qr }) => ({ qr, loading: false, error: qr ? '' : formatAppErrorMessage(failure) }))
    }
  }, [])
  return { ...state, load }
}
