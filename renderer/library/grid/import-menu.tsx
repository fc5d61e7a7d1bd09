import { FileUp, FolderUp, Link } from 'lucide-react'
import {
  type CSSProperties,
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import { isPress } from '../../ui/kit/is-press'
import { PageOverlayPortal } from '../../ui/kit/page-overlay'
import { portalLook } from '../../ui/kit/surface-look'
import './import-menu.css'
import { type Point, placeNearPointer } from './place-near-pointer'

const CLOSE_DELAY_MS = 280

interface ImportChoices {
  onPickFiles: () => void
  onPickFolders: () => void
  onPickUrl?: () => void
  fileLabel?: string
  folderLabel?: string
  urlLabel?: string
  testIdPrefix?: string
}

export interface ImportHoverMenuProps extends ImportChoices {
  /** With the hover trigger one button, else any content: it becomes the button itself. */
  children: ReactNode
  disabled?: boolean
  /** Which side of the trigger the menu keeps to when the keyboard opens it. */
  align?: 'left' | 'right'
  trigger?: 'hover' | 'click'
  triggerLabel?: string
  className?: string
}

/** Where the menu was asked for: at the pointer, or by keyboard. */
type Opening = { pointer: Point | null }

/** Offers the ways to bring files in. */
export function ImportHoverMenu({
  children,
  disabled = false,
  align = 'right',
  trigger = 'hover',
  triggerLabel,
  className,
  ...choices
}: ImportHoverMenuProps) {
  const { t } = useI18n()
  const [opening, setOpening] = useState<Opening | null>(null)
  const origin = useRef<HTMLSpanElement>(null)
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isOpen = opening !== null && !disabled
  const stay = () => clearTimeout(closing.current)
  const leave = () => {
    stay()
    closing.current = setTimeout(() => setOpening(null), CLOSE_DELAY_MS)
  }
  const close = useCallback(() => setOpening(null), [])
  useEffect(() => () => clearTimeout(closing.current), [])
  useEffect(() => {
    if (disabled) setOpening(null)
  }, [disabled])

  const open = (pointer: Point | null) => {
    stay()
    if (!disabled) setOpening((now) => now ?? { pointer })
  }
  const pointOf = (event: { clientX: number; clientY: number }): Point => ({ x: event.clientX, y: event.clientY })
  const toggle = (pointer: Point | null) => (isOpen ? close() : open(pointer))

  const byHover = {
    onPointerEnter: (event: PointerEvent) => open(pointOf(event)),
    onPointerLeave: leave,
    // A click that no pointer made comes from the keyboard.
    onClick: (event: React.MouseEvent) => event.detail === 0 && toggle(null),
  }
  const byClick = {
    role: 'button',
    tabIndex: disabled ? -1 : 0,
    'aria-label': triggerLabel ?? t('importHoverMenu.trigger'),
    'aria-disabled': disabled || undefined,
    'aria-haspopup': 'menu' as const,
    'aria-expanded': isOpen,
    onClick: (event: React.MouseEvent) => toggle(pointOf(event)),
    onKeyDown: (event: KeyboardEvent) => {
      if (!isPress(event)) return
      event.preventDefault()
      toggle(null)
    },
  }
  return (
    <>
      <span
        ref={origin}
        className={classNames('import-menu', className)}
        {...(trigger === 'hover' ? byHover : byClick)}
      >
        {children}
      </span>
      {isOpen && (
        <PageOverlayPortal>
          <OpenImportMenu
            {...choices}
            origin={origin}
            opening={opening}
            align={align}
            onClose={close}
            onStay={stay}
            onLeave={leave}
          />
        </PageOverlayPortal>
      )}
    </>
  )
}

interface OpenImportMenuProps extends ImportChoices {
  origin: React.RefObject<HTMLElement | null>
  opening: Opening
  align: 'left' | 'right'
  onClose: () => void
  onStay: () => void
  onLeave: () => void
}

function OpenImportMenu({
  origin,
  opening: { pointer },
  align,
  onClose,
  onStay,
  onLeave,
  testIdPrefix = 'easy-mix-import',
  ...choices
}: OpenImportMenuProps) {
  const { t } = useI18n()
  const menu = useRef<HTMLDivElement>(null)
  const [place, setPlace] = useState<CSSProperties>()

  useLayoutEffect(() => {
    const put = () => {
      if (!menu.current || !origin.current) return
      const { width, height } = menu.current.getBoundingClientRect()
      if (pointer) return setPlace(placeNearPointer(pointer, { width, height }))
      const { left, right, bottom } = origin.current.getBoundingClientRect()
      setPlace({ left: align === 'left' ? left : right - width, top: bottom })
    }
    put()
    const stop = new AbortController()
    window.addEventListener('resize', put, { signal: stop.signal })
    window.addEventListener('scroll', put, { signal: stop.signal, capture: true })
    return () => stop.abort()
  }, [pointer, align, origin])

  useEffect(() => {
    const trigger = origin.current
    if (!pointer) menu.current?.querySelector('button')?.focus()
    const stop = new AbortController()
    const closeOutside = ({ target }: Event) => {
      const inside = target instanceof Node && (menu.current?.contains(target) || trigger?.contains(target))
      if (!inside) onClose()
    }
    const closeByKey = (event: globalThis.KeyboardEvent) => {
      if (event.key !== 'Escape') return
      event.stopPropagation()
      if (menu.current?.contains(document.activeElement)) (trigger?.querySelector('button') ?? trigger)?.focus()
      onClose()
    }
    document.addEventListener('mousedown', closeOutside, { signal: stop.signal, capture: true })
    document.addEventListener('keydown', closeByKey, { signal: stop.signal, capture: true })
    return () => stop.abort()
  }, [pointer, onClose, origin])

  const entries = [
    {
      id: 'files',
      Icon: FileUp,
      label: choices.fileLabel ?? t('importHoverMenu.fileUpload'),
      pick: choices.onPickFiles,
    },
    {
      id: 'folders',
      Icon: FolderUp,
      label: choices.folderLabel ?? t('importHoverMenu.folderUpload'),
      pick: choices.onPickFolders,
    },
    ...(choices.onPickUrl
      ? [{ id: 'url', Icon: Link, label: choices.urlLabel ?? t('mixAudio.extractUrl'), pick: choices.onPickUrl }]
      : []),
  ]
  return (
    <div
      ref={menu}
      role="menu"
      aria-label={t('importHoverMenu.groupAria')}
      className={classNames('pop menu import-menu__list', portalLook(origin.current))}
      style={place}
      onPointerEnter={onStay}
      onPointerLeave={onLeave}
      onKeyDown={moveFocus}
    >
      {entries.map(({ id, Icon, label, pick }) => (
        <button
          key={id}
          type="button"
          role="menuitem"
          data-testid={`${testIdPrefix}-${id}`}
          onClick={(event) => {
            event.stopPropagation()
            onClose()
            pick()
          }}
        >
          <Icon className="i i-14" />
          {label}
        </button>
      ))}
    </div>
  )
}

function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
  if (!step) return
  event.preventDefault()
  const entries = [...event.currentTarget.querySelectorAll('button')]
  entries.at((entries.indexOf(document.activeElement as HTMLButtonElement) + step) % entries.length)?.focus()
}
