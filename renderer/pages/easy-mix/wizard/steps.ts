import type { ReadinessItem } from '../document/readiness'

export const WIZARD_STEPS = [
  { step: 1, labelKey: 'wizard.step1' },
  { step: 2, labelKey: 'wizard.step2' },
  { step: 3, labelKey: 'wizard.step3' },
] as const

export type WizardStep = (typeof WIZARD_STEPS)[number]['step']

export const toWizardStep = (step: number): WizardStep => WIZARD_STEPS.find((known) => known.step === step)?.step ?? 1

/** What each step is there for. The last one says itself what its variants lack. */
export const NEEDED_IN_STEP: Readonly<Record<WizardStep, readonly ReadinessItem[]>> = {
  1: ['materials', 'script'],
  2: ['voice'],
  3: [],
}
