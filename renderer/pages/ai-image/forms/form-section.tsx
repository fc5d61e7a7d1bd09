import { type ReactNode, useId } from 'react'
import { useI18n } from '../../../i18n/locale'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import './form-section.css'

export interface FormSectionProps {
  label: string
  required?: boolean
  /** Stands at the end of the label's row and empties the form. */
  onReset?: () => void
  children: ReactNode
}

/** One question of a form with the controls that answer it. */
export function FormSection({ label, required = false, onReset, children }: FormSectionProps) {
  const { t } = useI18n()
  const id = useId()
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot lay its legend out in a row
    <div className="field" role="group" aria-labelledby={id}>
      <div className="form-section__head">
        <span className="field__label" id={id}>
          {required && <i aria-hidden="true">*</i>}
          {label}
        </span>
        {onReset && (
          <button type="button" className="link form-section__reset" onClick={onReset}>
            {t('aiImage.reset')}
          </button>
        )}
      </div>
      {children}
    </div>
  )
}

/** Keeps a field from being edited while the pictures are read for it. */
export function UnderstandingMask({ active, children }: { active: boolean; children: ReactNode }) {
  const { t } = useI18n()
  return (
    <div className="understanding">
      <div inert={active}>{children}</div>
      {active && (
        <div className="understanding__mask" role="status">
          <DotsSpinner />
          {t('aiImage.understanding')}
        </div>
      )}
    </div>
  )
}
