import { useEffect, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { groupBy } from '../../../model/document/group-by'
import { Button } from '../../../ui/kit/button'
import { Modal } from '../../../ui/kit/modal'
import { RadioGroup, RadioGroupItem } from '../../../ui/kit/radio-group'
import { useEscape } from '../../../ui/kit/use-escape'
import { useToast } from '../../../ui/toast/toast'
import { shotSeconds } from '../document/shot-texts'
import type { CloudImportProps } from '../mounts'
import { userTextOf } from '../saving/error-texts'
import './cloud-import.css'
import { distributeVideosToShots } from './distribute-videos'
import { collectCloudVideosFromFolder } from './material-payloads'

export interface CloudImportConfig {
  /** The folder open in the drive, with or without those below it. */
  materialScope: 'allFolders' | 'currentOnly'
  /** `allShots` in any order. */
  shotScope: 'emptyOnly' | 'allShots'
}

export const DEFAULT_CLOUD_IMPORT_CONFIG: CloudImportConfig = { materialScope: 'allFolders', shotScope: 'emptyOnly' }

const MATERIAL_SCOPES = [
  { value: 'allFolders', labelKey: 'cloudImport.materialAllFolders' },
  { value: 'currentOnly', labelKey: 'cloudImport.materialCurrentOnly' },
] as const
const SHOT_SCOPES = [
  { value: 'emptyOnly', labelKey: 'cloudImport.shotEmptyOnly' },
  { value: 'allShots', labelKey: 'cloudImport.shotAllRandom' },
] as const

/** Fills the shots with the videos of the open folder, after asking which ones. */
export function CloudImport({ open, ...props }: CloudImportProps) {
  const { importing, run } = useCloudImport(props)
  return open ? <CloudImportModal {...props} importing={importing} onConfirm={run} /> : null
}

function useCloudImport(props: Omit<CloudImportProps, 'open'>) {
  const { assets, shots, localByShot, comparedShotId, splitting, onAdd, onClose, onRunningChange } = props
  const { t } = useI18n()
  const { toast } = useToast()
  const [importing, setImporting] = useState(false)
  useEffect(() => onRunningChange(importing), [importing, onRunningChange])

  const importVideos = async ({ materialScope, shotScope }: CloudImportConfig) => {
    if (!assets.current?.isReady()) return toast(t('easyMix.cloudImport.loading'))
    const folderId = assets.current.getFolderId()
    const videos = await collectCloudVideosFromFolder(folderId, materialScope)
    if (!videos.length)
      return toast(
        t(materialScope === 'currentOnly' ? 'easyMix.toast.noVideoInCurrent' : 'easyMix.toast.noVideoInFolder'),
      )
    const isWanted = (shotId: string) =>
      comparedShotId ? shotId === comparedShotId : shotScope === 'allShots' || !localByShot[shotId]?.length
    const targetShotIds = new Set(shots.map(({ shotId }) => shotId).filter(isWanted))
    if (!targetShotIds.size) return toast(t('easyMix.toast.noEmptyShot'))
    const given = distributeVideosToShots(
      videos,
      shots.map((shot) => ({ shotId: shot.shotId, sort: shot.sort, durationSeconds: shotSeconds(shot) })),
      { targetShotIds, shuffleVideos: !comparedShotId && shotScope === 'allShots' },
    )
    const byShot = groupBy(given, ({ shotId }) => shotId)
    for (const [shotId, entries] of byShot)
      onAdd(
        shotId,
        entries.map(({ video }) => video),
      )
    const count = given.length
    toast(
      comparedShotId
        ? t('easyMix.toast.importedToCurrent', { count })
        : t('easyMix.toast.importedToShots', { count, shots: byShot.size }),
    )
    onClose()
  }
  const run = async (config: CloudImportConfig) => {
    if (importing || splitting || !shots.length) return
    setImporting(true)
    try {
      await importVideos(config)
    } catch (failure) {
      toast(t('easyMix.toast.importFailed', { message: userTextOf(failure) }), { tone: 'error' })
    } finally {
      setImporting(false)
    }
  }
  return { importing, run }
}

interface CloudImportModalProps extends Pick<CloudImportProps, 'comparedShotId' | 'onClose'> {
  importing: boolean
  onConfirm: (config: CloudImportConfig) => void
}

/** Begins with the usual choice each time it opens. */
function CloudImportModal({ comparedShotId, importing, onClose, onConfirm }: CloudImportModalProps) {
  const { t } = useI18n()
  const [config, setConfig] = useState(DEFAULT_CLOUD_IMPORT_CONFIG)
  const close = () => {
    if (!importing) onClose()
  }
  useEscape(close)
  return (
    <Modal
      open
      title={t('cloudImport.title')}
      width="520px"
      testId="easy-mix-cloud-import-modal"
      onClose={close}
      footer={
        <>
          <Button variant="secondary" disabled={importing} data-testid="easy-mix-cloud-import-cancel" onClick={close}>
            {t('common.cancel')}
          </Button>
          <Button
            busy={importing}
            disabled={importing}
            data-testid="easy-mix-cloud-import-confirm"
            onClick={() => onConfirm(config)}
          >
            {t(importing ? 'cloudImport.importing' : 'common.ok')}
          </Button>
        </>
      }
    >
      <fieldset className="easy-mix-import" disabled={importing}>
        <legend>{t('cloudImport.materialScopeLabel')}</legend>
        <RadioGroup
          name="easy-mix-import-materials"
          value={config.materialScope}
          disabled={importing}
          onValueChange={(materialScope) => setConfig({ ...config, materialScope })}
        >
          {MATERIAL_SCOPES.map(({ value, labelKey }) => (
            <RadioGroupItem key={value} value={value} label={t(labelKey)} />
          ))}
        </RadioGroup>
      </fieldset>
      {comparedShotId ? (
        <p className="easy-mix-import">{t('cloudImport.currentShotOnly')}</p>
      ) : (
        <fieldset className="easy-mix-import" disabled={importing}>
          <legend>{t('cloudImport.shotScopeLabel')}</legend>
          <RadioGroup
            name="easy-mix-import-shots"
            value={config.shotScope}
            disabled={importing}
            onValueChange={(shotScope) => setConfig({ ...config, shotScope })}
          >
            {SHOT_SCOPES.map(({ value, labelKey }) => (
              <RadioGroupItem key={value} value={value} label={t(labelKey)} />
            ))}
          </RadioGroup>
        </fieldset>
      )}
    </Modal>
  )
}
