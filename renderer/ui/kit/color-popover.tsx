import { type CSSProperties, type ReactNode, useEffect } from 'react'
import { useI18n } from '../../i18n/locale'
import { classNames } from './class-names'
import { PageOverlayPortal } from './page-overlay'
import { useOpeningFocus } from './use-opening-focus'

interface ColorPopoverProps {
  place: CSSProperties
  look: string | undefined
  zIndexBase: number
  onClose: () => void
  /** Something scrolled or changed its size. */
  onMoved: () => void
  children: ReactNode
}

export function ColorPopover({ place, look, zIndexBase, onClose, onMoved, children }: ColorPopoverProps) {
  const { t } = useI18n()
  const popover = useOpeningFocus<HTMLDivElement>()
  useEffect(() => {
    let frame = 0
    const follow = (event: Event) => {
      if (frame || (event.target instanceof Node && popover.current?.contains(event.target))) return
      frame = requestAnimationFrame(() => {
        frame = 0
        onMoved()
      })
    }
    // In the capture phase, so that Escape closes the colours alone and not the dialog below them.
    const closeByKey = (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return
      event.preventDefault()
      event.stopPropagation()
      onClose()
    }
    const stop = new AbortController()
    window.addEventListener('resize', follow, { signal: stop.signal })
    window.addEventListener('scroll', follow, { signal: stop.signal, capture: true })
    window.addEventListener('keydown', closeByKey, { signal: stop.signal, capture: true })
    return () => {
      stop.abort()
      cancelAnimationFrame(frame)
    }
  }, [onClose, onMoved, popover])
  return (
    <PageOverlayPortal>
      <div className="color-popover__layer" style={{ zIndex: zIndexBase }} aria-hidden="true" onClick={onClose} />
      <div
        ref={popover}
        role="dialog"
        aria-label={t('textSettings.pickColor')}
        tabIndex={-1}
        className={classNames('pop color-popover', look)}
        data-testid="color-picker-popover"
        style={{ ...place, zIndex: zIndexBase + 1 }}
      >
        {children}
      </div>
    </PageOverlayPortal>
  )
}
