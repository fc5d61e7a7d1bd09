import { ChevronsUpDown } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useAuth } from '../../../account/auth-provider'
import { formatStorageUsage } from '../../../account/storage-usage'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { Popover } from '../../../ui/kit/popover'
import { enterpriseNameOf } from '../account-names'
import './team-card.css'

const OWNER = 1

export interface WorkbenchBrandCardProps {
  collapsed: boolean
  /** The team's page is open. */
  active: boolean
  onOpenTeam?: () => void
}

/** The enterprise at the head of the rail; a click tells more of it. */
export function WorkbenchBrandCard({ collapsed, active, onOpenTeam }: WorkbenchBrandCardProps) {
  const { t } = useI18n()
  const [open, setOpen] = useState(false)
  const name = enterpriseNameOf(useAuth()) ?? t('app.softwareName')
  const openTeam =
    onOpenTeam &&
    (() => {
      setOpen(false)
      onOpenTeam()
    })
  const trigger = (
    <button
      type="button"
      className={classNames('rail__brand', active && 'is-active')}
      title={name}
      aria-label={name}
      aria-current={active ? 'page' : undefined}
    >
      <BrandLetter name={name} />
      {!collapsed && (
        <>
          <span className="cut">{name}</span>
          <ChevronsUpDown className="i i-14" />
        </>
      )}
    </button>
  )
  return (
    <Popover trigger={trigger} label={t('workbench.teamCard.title')} open={open} onOpenChange={setOpen}>
      <TeamCard name={name} onOpenTeam={openTeam} />
    </Popover>
  )
}

const BrandLetter = ({ name }: { name: string }) => (
  <b className="brand-letter" aria-hidden="true">
    {[...name][0]}
  </b>
)

function TeamCard({ name, onOpenTeam }: { name: string; onOpenTeam?: () => void }) {
  const { t } = useI18n()
  const { session, account, refresh } = useAuth()
  // Uploads of the last hours and colleagues who joined are not in what the login brought.
  useEffect(() => void refresh(), [refresh])
  const owns = (account?.currentUserType ?? session?.userType) === OWNER
  const { members = [], usedBytes, quotaBytes } = account ?? {}
  return (
    <div className="team-card">
      <header>
        <BrandLetter name={name} />
        <div>
          <h3 className="cut" title={name}>
            {name}
          </h3>
          <p>{t(owns ? 'workbench.teamCard.owner' : 'workbench.teamCard.member')}</p>
        </div>
      </header>
      <dl className="num">
        <dt>{t('workbench.teamCard.members')}</dt>
        <dd>{t('workbench.teamCard.membersUnit', { count: members.length })}</dd>
        <dt>{t('workbench.teamCard.storage')}</dt>
        <dd>{formatStorageUsage(usedBytes, quotaBytes)}</dd>
      </dl>
      {onOpenTeam && (
        <Button variant="secondary" onClick={onOpenTeam}>
          {t('workbench.teamCard.open')}
        </Button>
      )}
    </div>
  )
}
