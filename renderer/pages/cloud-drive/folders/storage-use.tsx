import { formatBytes } from '../../../account/storage-usage'
import { useI18n } from '../../../i18n/locale'
import { WORKBENCH_NAVIGATE_EVENT } from '../../../shell/page-events'
import { ProgressBar } from '../../../ui/kit/states'
import { useStore } from '../../../ui/store'
import type { CloudDrive } from '../document/cloud-drive'
import './storage-use.css'

const openBenefits = () => window.dispatchEvent(new CustomEvent(WORKBENCH_NAVIGATE_EVENT, { detail: 'benefits' }))

export function StorageUse({ drive }: { drive: CloudDrive }) {
  const { t } = useI18n()
  const stats = useStore(drive, ({ storageStats }) => storageStats)
  const { usedBytes = 0, quotaBytes = 0 } = stats ?? {}
  const percent = quotaBytes > 0 ? Math.min(100, Math.round((usedBytes / quotaBytes) * 100)) : 0
  return (
    <div className="drive-storage">
      <div className="drive-storage__title">
        <span className="cut">{t('mixCloud.storage.title')}</span>
        <button type="button" className="link" onClick={openBenefits}>
          {t('mixCloud.storage.recharge')}
        </button>
      </div>
      <ProgressBar percent={percent} label={t('mixCloud.storage.title')} />
      <span className="num">
        {stats && t('mixCloud.storage.used', { used: formatBytes(usedBytes), total: formatBytes(quotaBytes) })}
      </span>
    </div>
  )
}
