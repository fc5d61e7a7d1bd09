import { useEffect, useRef } from 'react'
import { useI18n } from '../../../i18n/locale'
import { PageOverlayPortal } from '../../../ui/kit/page-overlay'
import type { DropRefusal } from '../changes/drop-plan'

const REASONS = {
  place: 'mixCloud.toast.moveBlocked',
  itself: 'mixCloud.drop.intoItself',
  ownerOnly: 'mixCloud.drop.ownerOnly',
} as const

const BESIDE_POINTER = { x: 14, y: 40 }

/** Why nothing can be dropped here, beside the pointer. */
export function DropReason({ refused }: { refused: DropRefusal }) {
  const { t } = useI18n()
  const chip = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const follow = ({ clientX, clientY }: DragEvent) => {
      if (!chip.current) return
      const left = Math.min(clientX + BESIDE_POINTER.x, innerWidth - chip.current.offsetWidth - 8)
      chip.current.style.translate = `${left}px ${clientY + BESIDE_POINTER.y}px`
      chip.current.style.visibility = 'visible'
    }
    document.addEventListener('dragover', follow, true)
    return () => document.removeEventListener('dragover', follow, true)
  }, [])
  return (
    <PageOverlayPortal>
      <div ref={chip} className="drive-drop-reason" role="status" style={{ visibility: 'hidden' }}>
        {t(REASONS[refused])}
      </div>
    </PageOverlayPortal>
  )
}
