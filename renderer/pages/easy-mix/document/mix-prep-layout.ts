/** The step-by-step wizard, or the script page before the timeline editor. */
export type MixPrepLayout = 'wizard' | 'pro-prep'
