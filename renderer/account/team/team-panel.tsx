import { type ReactNode, useState } from 'react'
import type { AccountInfo, TeamMember } from '../../../common/records/account'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { EmptyState } from '../../ui/kit/states'
import '../account-page.css'
import { useAuth } from '../auth-provider'
import { InviteDialog } from './invite-dialog'
import { CancelAccountDialog, LeaveTeamDialog, RemoveMemberDialog } from './leaving-dialogs'
import { TeamMemberRow } from './member-row'
import { BindPhoneDialog, RebindPhoneDialog } from './phone-dialogs'
import './team-panel.css'
import { useSmsCode } from '../use-sms-code'
import { useSubmit } from '../use-submit'

type OpenDialog =
  | { kind: 'invite-member' | 'leave-account' | 'cancel-account' | 'bind-phone' | 'rebind-phone' }
  | { kind: 'delete-member'; member: TeamMember }

export function TeamPanel() {
  const { t } = useI18n()
  const { account } = useAuth()
  const changes = useSubmit()
  // Outlives its dialog: a code just sent stays just sent.
  const cancelSms = useSmsCode('cancel')
  const [dialog, setDialog] = useState<OpenDialog | null>(null)
  const open = (kind: Exclude<OpenDialog['kind'], 'delete-member'>) => () => setDialog({ kind })
  return (
    <section className="account-page" data-testid="team-settings-panel">
      <header>
        <h1>{t('team.title')}</h1>
        {account?.currentUserType === 2 && (
          <Button variant="secondary" onClick={open('leave-account')}>
            {t('team.action.leave')}
          </Button>
        )}
        {account?.currentUserType === 1 && (
          <>
            <Button variant="ghost" onClick={open('cancel-account')}>
              {t('team.action.cancelAccount')}
            </Button>
            <Button data-testid="invite-sub-submit" onClick={open('invite-member')}>
              {t('team.action.invite')}
            </Button>
          </>
        )}
      </header>
      <div className="card team__card">
        <MemberTable account={account}>
          {account?.members.map((member, place) => (
            <TeamMemberRow
              key={member.userId}
              {...changes}
              account={account}
              member={member}
              index={place + 1}
              activeSubs={activeSubCount(account)}
              onRemove={() => setDialog({ kind: 'delete-member', member })}
              onBindPhone={open(member.phone?.trim() ? 'rebind-phone' : 'bind-phone')}
            />
          ))}
        </MemberTable>
      </div>
      {account && dialog && (
        <TeamDialog
          {...changes}
          account={account}
          dialog={dialog}
          cancelSms={cancelSms}
          // Another one may have been opened by the time that this one ends.
          onClose={() => setDialog((current) => (current === dialog ? null : current))}
        />
      )}
    </section>
  )
}

const activeSubCount = ({ members }: AccountInfo) =>
  members.filter(({ userType, status }) => userType === 2 && status === 1).length

const COLUMNS = ['index', 'type', 'account', 'phone', 'disabled', 'action'] as const

function MemberTable({ account, children }: { account: AccountInfo | null; children: ReactNode }) {
  const { t } = useI18n()
  const note = account ? (
    !account.members.length && <EmptyState title={t('team.table.empty')} />
  ) : (
    <div className="skel team__loading" role="status" aria-label={t('team.table.loading')} />
  )
  return (
    <table className="table team__table" data-testid="team-member-table">
      <thead>
        <tr>
          {COLUMNS.map((column) => (
            <th key={column}>{t(`team.table.${column}`)}</th>
          ))}
        </tr>
      </thead>
      <tbody>
        {note ? (
          <tr>
            <td colSpan={COLUMNS.length} className="team__note">
              {note}
            </td>
          </tr>
        ) : (
          children
        )}
      </tbody>
    </table>
  )
}

interface TeamDialogChoiceProps extends ReturnType<typeof useSubmit> {
  account: AccountInfo
  dialog: OpenDialog
  cancelSms: ReturnType<typeof useSmsCode>
  onClose: () => void
}

function TeamDialog({ account, dialog, cancelSms, ...changes }: TeamDialogChoiceProps) {
  const phone = account.members.find(({ userType }) => userType === 1)?.phone?.trim() ?? ''
  switch (dialog.kind) {
    case 'invite-member':
      return <InviteDialog {...changes} activeSubs={activeSubCount(account)} />
    case 'delete-member':
      return <RemoveMemberDialog {...changes} member={dialog.member} />
    case 'leave-account':
      return <LeaveTeamDialog {...changes} />
    case 'cancel-account':
      return <CancelAccountDialog {...changes} phone={phone} sms={cancelSms} />
    case 'bind-phone':
      return <BindPhoneDialog {...changes} />
    case 'rebind-phone':
      return <RebindPhoneDialog {...changes} phone={phone} />
  }
}
