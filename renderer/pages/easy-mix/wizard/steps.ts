export const WIZARD_STEPS = [
  { step: 1, labelKey: 'wizard.step1' },
  { step: 2, labelKey: 'wizard.step2' },
  { step: 3, labelKey: 'wizard.step3' },
] as const

export type WizardStep = (typeof WIZARD_STEPS)[number]['step']

export const toWizardStep = (step: number): WizardStep => WIZARD_STEPS.find((known) => known.step === step)?.step ?? 1
