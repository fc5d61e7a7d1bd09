import { ChevronRight } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import { type EasyMixReadiness, missingReadinessItems, READINESS_TEXTS } from '../document/readiness'
import { WIZARD_STEPS, type WizardStep } from './steps'
import './wizard-header.css'

/** What each step is there for; the last one needs all of it. */
const NEEDED_IN: Readonly<Record<WizardStep, readonly (keyof EasyMixReadiness)[]>> = {
  1: ['materials', 'script'],
  2: ['voice'],
  3: ['materials', 'script', 'voice'],
}

interface EasyMixWizardHeaderProps {
  active: WizardStep
  readiness: EasyMixReadiness
  onChange: (step: WizardStep) => void
}

/** All steps are open at any time; what the current one still lacks stands beside them. */
export function EasyMixWizardHeader({ active, readiness, onChange }: EasyMixWizardHeaderProps) {
  const { t } = useI18n()
  const missing = missingReadinessItems(readiness).filter((item) => NEEDED_IN[active].includes(item))
  const items = missing.map((item) => t(READINESS_TEXTS[item])).join(t('easyMix.toast.listSeparator'))
  return (
    <header className="easy-mix-steps" data-testid="easy-mix-page-header">
      <ol aria-label={t('wizard.stepsAria')}>
        {WIZARD_STEPS.map(({ step, labelKey }) => (
          <li key={step}>
            {step > 1 && <ChevronRight className="i" aria-hidden="true" />}
            <button
              type="button"
              className={classNames('easy-mix-steps__tab', step === active && 'is-active')}
              aria-current={step === active ? 'step' : undefined}
              data-testid={`easy-mix-step-tab-${step}`}
              onClick={() => onChange(step)}
            >
              <b>{step}</b>
              {t(labelKey)}
            </button>
          </li>
        ))}
      </ol>
      <p className="easy-mix-steps__missing" role="status">
        {items && t('easyMix.toast.completeFirst', { items })}
      </p>
    </header>
  )
}
