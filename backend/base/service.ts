import type { InviteState } from '../../common/records/account'
import type { AiTemplateRow } from '../../common/records/remix'
import type { Keeper } from '../studio/assets'
import type { Programs } from '../studio/programs'
import type { Objects } from './objects'
import type { SmsDesk } from './sms'
import type { State } from './state'
import type { Store } from './store'
import type { Tickets } from './tickets'

export interface Invitation {
  enterpriseId: number
  state: InviteState
}

/** A script that is being written; the rows come last. */
export interface TemplateWork {
  rows?: AiTemplateRow[]
}

/** What every path family works with. */
export interface Service {
  readonly origin: string
  /** Stored texts hold addresses of this service; after a move to another port they need this. */
  currentAddresses(text: string): string
  readonly state: State
  readonly store: Store
  readonly objects: Objects
  readonly programs: Programs
  readonly keeper: Keeper
  readonly sms: SmsDesk
  readonly wechatCodes: Tickets<true>
  /** One invitation has two codes: the guest's, and the one its owner asks with. */
  readonly invitations: Tickets<Invitation>
  readonly invitationPolls: Tickets<Invitation>
  readonly templateJobs: Tickets<TemplateWork>
  readonly filmTasks: Tickets<{ film: string; status: 0 | 1 | 2 }>
  /** Lets anyone who reads the service's console in as any user. */
  readonly loginSecret: string
  /** While samples are being made for an enterprise: first the task that its first page shows, then the drive. */
  filling?: { enterpriseId: number; task: Promise<void>; drive: Promise<void> }
  log(line: string): void
  /** Runs the work after a wait; the wait ends with the service. */
  later(seconds: number, work: () => unknown): void
  /** Who asks every few seconds gets the answer as soon as it is there, not at the next question. */
  settled(isSettled: () => boolean): Promise<void>
}
