import { useLayoutEffect } from 'react'
import { createPortal } from 'react-dom'
import { DialogFrame, type DialogFrameProps } from './dialog-frame'

/** A step without which the account can't be used. Whatever it covers is out of reach for keys and readers as well. */
export function BlockingDialog(props: Omit<DialogFrameProps, 'onClose'>) {
  useLayoutEffect(() => {
    const covered = document.querySelectorAll<HTMLElement>('#root, [data-page-overlay]')
    for (const element of covered) element.inert = true
    return () => {
      for (const element of covered) element.inert = false
    }
  }, [])
  return createPortal(<DialogFrame {...props} className="is-blocking" />, document.body)
}
