import { PencilLine } from 'lucide-react'
import { useRef, useState } from 'react'
import type { AccountInfo, TeamMember } from '../../../common/records/account'
import { useI18n } from '../../i18n/locale'
import { ToggleSwitch } from '../../ui/kit/choices'
import { classNames } from '../../ui/kit/class-names'
import { useToast } from '../../ui/toast/toast'
import { useAuth } from '../auth-provider'
import { maskPhoneNumber } from '../phone'
import { memberName, memberNickname } from './member'
import { TeamMemberAvatar } from './member-avatar'
import { NicknameInput } from './nickname-input'
import { TEAM_SUB_ACCOUNT_LIMIT, type TeamChanges } from './team-changes'

export interface TeamMemberRowProps extends TeamChanges {
  account: AccountInfo
  member: TeamMember
  /** From 1. */
  index: number
  activeSubs: number
  onRemove: () => void
  onBindPhone: () => void
}

export function TeamMemberRow({
  account,
  member,
  index,
  activeSubs,
  busy,
  submit,
  onRemove,
  onBindPhone,
}: TeamMemberRowProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const { updateSub } = useAuth()
  const mayEdit = account.currentUserType === 1
  const isOwner = member.userType === 1
  const phone = member.phone?.trim()

  const setDisabled = (disabled: boolean) => {
    if (!disabled && activeSubs >= TEAM_SUB_ACCOUNT_LIMIT)
      return toast(t('team.toast.subLimit', { max: TEAM_SUB_ACCOUNT_LIMIT }))
    void submit(
      () => updateSub({ id: member.userId, status: disabled ? 0 : 1 }),
      t(disabled ? 'team.toast.disabled' : 'team.toast.enabled'),
    )
  }
  return (
    <tr>
      <td className="num">{index}</td>
      <td>{t(isOwner ? 'team.accountType.owner' : 'team.accountType.sub')}</td>
      <td>
        <MemberName
          member={member}
          isSelf={member.userId === account.currentUserId}
          mayEdit={mayEdit}
          busy={busy}
          submit={submit}
        />
      </td>
      <td className="num">
        {maskPhoneNumber(phone)}
        {isOwner && mayEdit && (
          <button
            type="button"
            className="link team__link"
            disabled={busy}
            data-testid={phone ? 'rebind-phone-btn' : 'bind-phone-btn'}
            onClick={onBindPhone}
          >
            {t(phone ? 'team.table.rebind' : 'team.table.bind')}
          </button>
        )}
      </td>
      <td>
        {!isOwner && (
          <ToggleSwitch
            checked={member.status !== 1}
            disabled={!mayEdit || busy}
            label={`${t('team.table.disabled')}: ${memberName(member)}`}
            onChange={setDisabled}
          />
        )}
      </td>
      <td>
        {!isOwner && (
          <button type="button" className="link team__remove" disabled={!mayEdit || busy} onClick={onRemove}>
            {t('team.table.remove')}
          </button>
        )}
      </td>
    </tr>
  )
}

interface MemberNameProps extends TeamChanges {
  member: TeamMember
  isSelf: boolean
  mayEdit: boolean
}

function MemberName({ member, isSelf, mayEdit, busy, submit }: MemberNameProps) {
  const { t } = useI18n()
  const { updateOwner, updateSub } = useAuth()
  const [editing, setEditing] = useState(false)
  const wasEditing = useRef(false)
  const nickname = memberNickname(member)
  const name = nickname || t('team.nicknamePlaceholder')

  /** The field that had the focus is gone when the button is back. */
  const takeFocusBack = (button: HTMLButtonElement | null) => {
    if (!button) return
    if (wasEditing.current && document.activeElement === document.body) button.focus()
    wasEditing.current = false
  }
  const edit = () => {
    setEditing(true)
    wasEditing.current = true
  }
  const save = (edited: string) => {
    setEditing(false)
    if (edited === nickname) return
    const change = () =>
      member.userType === 1 ? updateOwner({ nickname: edited }) : updateSub({ id: member.userId, nickname: edited })
    void submit(change, t('team.toast.nicknameSaved'))
  }
  return (
    <div className="team__name">
      <TeamMemberAvatar member={member} />
      {editing ? (
        <NicknameInput
          initial={nickname}
          label={t('team.table.editNickname')}
          testId={`edit-nickname-input-${member.userId}`}
          onSave={save}
          onCancel={() => setEditing(false)}
        />
      ) : (
        <span className={classNames('cut', !nickname && 'is-missing')} title={name}>
          {name}
        </span>
      )}
      {isSelf && <span className="tag tag--run">{t('team.table.me')}</span>}
      {mayEdit && !busy && !editing && (
        <button
          ref={takeFocusBack}
          type="button"
          className="ib"
          aria-label={`${t('team.table.editNickname')}: ${name}`}
          data-instant-tip={t('team.table.editNickname')}
          data-testid={`edit-nickname-btn-${member.userId}`}
          onClick={edit}
        >
          <PencilLine className="i" />
        </button>
      )}
    </div>
  )
}
