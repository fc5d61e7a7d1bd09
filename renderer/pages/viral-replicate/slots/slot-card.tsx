/*
 * Draws one slot that is filled by a click or a drop, along with the drop handling that other
 * areas can reuse. The card holds no content of its own: the caller says whether it is filled or
 * busy and reacts to choosing, clearing and dropping. The one state kept here is whether a drag is
 * over the element, which sets the highlight.
 */
import { Replace, X } from 'lucide-react'
import { type DragEvent, type ReactNode, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { SlotArt, SlotPlus } from '../../../library/asset-picker/slot-art'
import { classNames } from '../../../ui/kit/class-names'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import { HoverPopover } from '../../../ui/kit/hover-popover'
import { type FilledSlotKind, slotLabelKey } from '../document/slots'
import './slot-card.css'

export interface SlotCardProps {
  kind: FilledSlotKind
  /** Under a picture, inside a sound. */
  title: string
  filled: boolean
  /**
   * Busy wins over filled in the box: the spinner takes the place of the content.
   */
  busy?: boolean
  /** What fills the slot. */
  content?: ReactNode
  /** Hangs below the card while the pointer rests on it. */
  preview?: ReactNode
  onChoose: () => void
  /**
   * Called by a button that sits beside the main one and not inside it, so clearing does not also
   * trigger onChoose. It is there for a filled slot only.
   */
  onClear: () => void
  onDropData: (data: DataTransfer) => void
}

/** One thing that the new film takes from the user: a click chooses it, a drop brings it. */
export function SlotCard({ kind, title, filled, busy = false, content, preview, ...actions }: SlotCardProps) {
  const { t } = useI18n()
  const { isTarget, handlers } = useDropTarget(actions.onDropData)
  // Sounds carry their title inside the box, other kinds below it.
  const isSound = kind === 'voice' || kind === 'bgm'
  // Built once and used either as the hover trigger or by itself, so a card without a preview
  // opens no empty popover.
  const face = (
    <button type="button" className="slot__open" aria-busy={busy || undefined} onClick={actions.onChoose}>
      <span className="slot__box">
        {busy ? <DotsSpinner /> : filled ? content : <SlotArt kind={kind} />}
        {isSound && <SlotTitle text={title} />}
        {filled ? (
          <span className="slot__swap">
            <Replace className="i i-14" />
            {t('aiFilm.slot.replace')}
          </span>
        ) : (
          <SlotPlus />
        )}
      </span>
      {!isSound && <SlotTitle text={title} />}
    </button>
  )
  return (
    <div
      className={classNames('slot', isSound && 'slot--sound', filled && 'is-filled', isTarget && 'is-target')}
      data-slot={kind}
      {...handlers}
    >
      {preview ? (
        <HoverPopover trigger={face} align="start" sideOffset={8} closeDelay={80}>
          {preview}
        </HoverPopover>
      ) : (
        face
      )}
      {filled && (
        <button
          type="button"
          className="slot__x"
          aria-label={t('aiFilm.slot.removeSlot', { name: t(slotLabelKey(kind)) })}
          onClick={actions.onClear}
        >
          <X className="i i-12" />
        </button>
      )}
    </div>
  )
}

const SlotTitle = ({ text }: { text: string }) => (
  <span className="slot__title cut" title={text}>
    {text}
  </span>
)

/** Every drop is taken, so that what does not fit can be told why. */
export function useDropTarget(onDropData: (data: DataTransfer) => void) {
  const [isTarget, setTarget] = useState(false)
  // Browsers refuse a drop unless the default action of the drag events is prevented. This runs
  // repeatedly during a drag, and setting the same value again changes nothing.
  const over = (event: DragEvent) => {
    event.preventDefault()
    setTarget(true)
  }
  const handlers = {
    onDragEnter: over,
    onDragOver: over,
    // Moving between children also fires a leave. The highlight goes off only when the pointer
    // enters something outside the element, or when the browser names no related target.
    onDragLeave: ({ currentTarget, relatedTarget }: DragEvent) => {
      if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) setTarget(false)
    },
    onDrop: (event: DragEvent) => {
      // Keeps the browser from opening the dropped file itself.
      event.preventDefault()
      // A drop is not followed by a leave event, so the highlight has to be cleared here.
      setTarget(false)
      onDropData(event.dataTransfer)
    },
  }
  return { isTarget, handlers }
}
