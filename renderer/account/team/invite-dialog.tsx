import { useI18n } from '../../i18n/locale'
import { useToast } from '../../ui/toast/toast'
import { useAuth } from '../auth-provider'
import { AccountFormDialog } from '../dialogs/account-form-dialog'
import { StaticQrBox } from './static-qr-box'
import { TEAM_SUB_ACCOUNT_LIMIT, type TeamDialogProps } from './team-changes'
import { useInvitation } from './use-invitation'

export function InviteDialog({ busy, activeSubs, onClose }: TeamDialogProps & { activeSubs: number }) {
  const { t, fromChinese } = useI18n()
  const { toast } = useToast()
  const { refresh } = useAuth()
  const { qrUrl, loading, error, hint, load } = useInvitation(async (message) => {
    toast(message, { tone: 'success' })
    await refresh()
    onClose()
  })
  return (
    <AccountFormDialog
      title={t('team.invite.title')}
      subtitle={t('team.invite.subtitle')}
      hideSubmit
      busy={busy}
      onClose={onClose}
    >
      <div className="account-dialog__qr">
        <StaticQrBox
          {...{ qrUrl, loading, error }}
          testId="invite-sub-qr"
          alt={t('team.invite.qrAlt')}
          onReload={load}
        />
        {!error && <p role="status">{fromChinese(hint)}</p>}
        <small className="num">{t('team.invite.activeSubs', { count: activeSubs, max: TEAM_SUB_ACCOUNT_LIMIT })}</small>
      </div>
    </AccountFormDialog>
  )
}
