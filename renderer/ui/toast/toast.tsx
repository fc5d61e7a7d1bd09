import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { createPortal } from 'react-dom'
import { formatAppErrorMessage } from '../../../common/errors'
import { classNames } from '../kit/class-names'
import { guessTone, type ToastTone, toastDurationMs, toastText } from './toast-rules'

interface ToastRecord {
  id: number
  message: string
  dravio: boolean
  tone: ToastTone
}

export interface ToastContextValue {
  /** Takes a text, an error or a record with a message. Without a tone the text decides. */
  toast: (message: unknown, options?: { tone?: ToastTone | 'default' }) => void
  toastError: (failure: unknown, options?: { prefix?: string }) => void
}

const ToastContext = createContext<ToastContextValue | null>(null)

const GLYPHS: Record<ToastTone, string> = { info: 'i', success: '✓', warning: '!', error: '×' }

/** One toast at a time: a new one takes the place of the old one at once. */
export function ToastProvider({ children }: { children: ReactNode }) {
  const [current, setCurrent] = useState<ToastRecord | null>(null)
  const hideTimer = useRef<number>(undefined)

  const show = useCallback((value: unknown, wished?: ToastTone | 'default') => {
    const message = toastText(value)
    const tone = wished && wished !== 'default' ? wished : guessTone(message)
    const dravio = document.querySelector('.app-surface--mix-edit') !== null
    window.clearTimeout(hideTimer.current)
    setCurrent((last) => ({ id: Math.max(Date.now(), (last?.id ?? 0) + 1), message, dravio, tone }))
    hideTimer.current = window.setTimeout(() => setCurrent(null), toastDurationMs(message, tone))
  }, [])
  useEffect(() => () => window.clearTimeout(hideTimer.current), [])

  const value = useMemo<ToastContextValue>(
    () => ({
      toast: (message, options) => show(message, options?.tone),
      toastError: (failure, options) =>
        show(`${options?.prefix ?? ''}${toastText(formatAppErrorMessage(failure))}`, 'error'),
    }),
    [show],
  )
  return (
    <ToastContext value={value}>
      {children}
      {current && createPortal(<Toast key={current.id} {...current} />, document.body)}
    </ToastContext>
  )
}

function Toast({ message, dravio, tone }: ToastRecord) {
  const text = useRef<HTMLSpanElement>(null)
  const [wraps, setWraps] = useState(false)
  useLayoutEffect(() => {
    if (text.current) setWraps(text.current.scrollWidth > text.current.clientWidth + 1)
  }, [])
  const classes = classNames(
    'app-toast',
    `app-toast--${tone}`,
    dravio && 'app-toast--dravio ui-dark',
    wraps && 'app-toast--wrap',
  )
  return (
    <div className="app-toast-layer">
      <div className={classes} role={tone === 'error' || tone === 'warning' ? 'alert' : 'status'}>
        <span className="app-toast__icon" aria-hidden="true">
          {GLYPHS[tone]}
        </span>
        <span className="app-toast__message" ref={text}>
          {message}
        </span>
      </div>
    </div>
  )
}

export function useToast(): ToastContextValue {
  const value = useContext(ToastContext)
  if (!value) throw new Error('useToast 必须在 <ToastProvider> 内部使用')
  return value
}
