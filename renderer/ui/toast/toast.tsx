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
import { fromChinese } from '../../i18n/translate'
import { classNames } from '../kit/class-names'
import { guessTone, type ToastTone, toastDurationMs, toastText } from './toast-rules'

export interface ToastAction {
  label: string
  run: () => void
}

interface ToastOptions {
  tone?: ToastTone | 'default'
  /** Buttons; any of them closes the toast. */
  actions?: readonly ToastAction[]
}

interface ToastRecord {
  id: number
  message: string
  dravio: boolean
  tone: ToastTone
  actions: readonly ToastAction[]
  stayMs: number
}

export interface ToastContextValue {
  /** Takes a text, an error or a record with a message. Without a tone the text decides. */
  toast: (message: unknown, options?: ToastOptions) => void
  toastError: (failure: unknown, options?: { prefix?: string }) => void
}

const ToastContext = createContext<ToastContextValue | null>(null)

/** Long enough to read and to decide. */
const DECISION_MS = 20_000

const GLYPHS: Record<ToastTone, string> = { info: 'i', success: '✓', warning: '!', error: '×' }

interface ToastProviderProps {
  children: ReactNode
  /** So many times as long as usual do toasts stay. */
  patience?: number
}

/** A new toast takes the place of the old one at once, but never of one that offers something: that one stays beside it. */
export function ToastProvider({ children, patience = 1 }: ToastProviderProps) {
  const [shown, setShown] = useState<readonly ToastRecord[]>([])
  const lastId = useRef(0)
  const close = useCallback((id: number) => setShown((now) => now.filter((one) => one.id !== id)), [])

  const show = useCallback(
    (value: unknown, { tone: wished, actions = [] }: ToastOptions = {}) => {
      const text = toastText(value)
      const message = fromChinese(text)
      const tone = wished && wished !== 'default' ? wished : guessTone(text)
      const dravio = document.querySelector('.app-surface--mix-edit') !== null
      const id = ++lastId.current
      const offers = actions.length > 0
      const stayMs = patience * (offers ? DECISION_MS : toastDurationMs(message, tone))
      const record = { id, message, dravio, tone, actions, stayMs }
      setShown((now) => [...now.filter((one) => one.actions.length > 0 !== offers), record])
    },
    [patience],
  )

  const value = useMemo<ToastContextValue>(
    () => ({
      toast: show,
      toastError: (failure, options) =>
        show(`${options?.prefix ?? ''}${fromChinese(toastText(formatAppErrorMessage(failure)))}`, { tone: 'error' }),
    }),
    [show],
  )
  return (
    <ToastContext value={value}>
      {children}
      {shown.length > 0 &&
        createPortal(
          <div className="app-toast-layer">
            {shown.map((one) => (
              <Toast key={one.id} {...one} close={close} />
            ))}
          </div>,
          document.body,
        )}
    </ToastContext>
  )
}

function Toast({ id, message, dravio, tone, actions, stayMs, close }: ToastRecord & { close: (id: number) => void }) {
  const text = useRef<HTMLSpanElement>(null)
  const [wraps, setWraps] = useState(false)
  useLayoutEffect(() => {
    if (text.current) setWraps(text.current.scrollWidth > text.current.clientWidth + 1)
  }, [])
  // Its time begins when it is seen: beside a page that opens, a slow machine draws it seconds later.
  useEffect(() => {
    let timer = 0
    const frame = requestAnimationFrame(() => {
      timer = window.setTimeout(() => close(id), stayMs)
    })
    return () => {
      cancelAnimationFrame(frame)
      clearTimeout(timer)
    }
  }, [id, stayMs, close])
  const classes = classNames(
    'app-toast',
    `app-toast--${tone}`,
    dravio && 'app-toast--dravio ui-dark',
    wraps && 'app-toast--wrap',
  )
  return (
    <div className={classes} role={tone === 'error' || tone === 'warning' ? 'alert' : 'status'}>
      <span className="app-toast__icon" aria-hidden="true">
        {GLYPHS[tone]}
      </span>
      <span className="app-toast__message" ref={text}>
        {message}
      </span>
      {actions.map(({ label, run }) => (
        <button
          key={label}
          type="button"
          className="app-toast__action"
          onClick={() => {
            close(id)
            run()
          }}
        >
          {label}
        </button>
      ))}
    </div>
  )
}

export function useToast(): ToastContextValue {
  const value = useContext(ToastContext)
  if (!value) throw new Error('useToast 必须在 <ToastProvider> 内部使用')
  return value
}
