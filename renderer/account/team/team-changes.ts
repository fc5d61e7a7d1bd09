import type { Submit } from '../use-submit'

/** The most sub-accounts that may be enabled at once. */
export const TEAM_SUB_ACCOUNT_LIMIT = 10

/** One change of the team at a time, whichever dialog or row starts it. */
export interface TeamChanges {
  busy: boolean
  submit: Submit
}

export interface TeamDialogProps extends TeamChanges {
  onClose: () => void
}
