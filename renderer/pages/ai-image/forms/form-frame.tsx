import { CircleX } from 'lucide-react'
import type { ReactNode } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import './form-frame.css'

export interface FormFrameProps {
  children: ReactNode
  /** The form is being sent and rests. */
  busy: boolean
  disabled: boolean
  /** Why nothing can be generated yet. */
  disabledReason?: string
  error?: string
  onGenerate: () => void
  className?: string
}

/** The questions scroll; the button that sends them stays in sight. */
export function FormFrame({ children, busy, disabled, disabledReason, error, onGenerate, className }: FormFrameProps) {
  const { t } = useI18n()
  return (
    <section className="ai-form">
      <div className={classNames('ai-form__scroll scroll', className)} inert={busy}>
        {children}
      </div>
      <footer className="ai-form__foot">
        {error && (
          <span className="field__error" role="alert">
            <CircleX className="i i-14" />
            {error}
          </span>
        )}
        <Button
          size="lg"
          busy={busy}
          disabled={disabled || busy}
          title={disabled && !busy ? disabledReason : undefined}
          onClick={onGenerate}
        >
          {t(busy ? 'aiImage.generating' : 'aiImage.generate')}
        </Button>
        {t('aiImage.disclaimer')}
      </footer>
    </section>
  )
}
