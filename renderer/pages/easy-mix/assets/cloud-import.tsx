/*
 * Asks which folders and which shots an import should cover, then spreads the videos found over
 * those shots. `CloudImport` keeps the run in a hook and mounts the modal only while it is open;
 * the modal collects a `CloudImportConfig` and passes it to that run. The run reads the open
 * folder through the handle of the asset panel, collects its videos, lets
 * `distributeVideosToShots` assign them and reports them with `onAdd`, shot by shot. The owner
 * holds the `importing` flag, which `onRunningChange` sets and which comes back as a prop to lock
 * the dialog.
 */
import { type RefObject, useState } from 'react'
import type { TaskShot } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { groupBy } from '../../../model/document/group-by'
import { Button } from '../../../ui/kit/button'
import { Modal } from '../../../ui/kit/modal'
import { RadioGroup, RadioGroupItem } from '../../../ui/kit/radio-group'
import { useEscape } from '../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import { useToast } from '../../../ui/toast/toast'
import type { EasyMixLocalVideo, EasyMixSelection } from '../document/records'
import { shotSeconds } from '../document/shot-texts'
import { userTextOf } from '../saving/error-texts'
import './cloud-import.css'
import { collectCloudVideosFromFolder } from '../document/material-payloads'
import { distributeVideosToShots } from './distribute-videos'
import type { MyAssetsPanelHandle } from './my-assets-panel'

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

interface CloudImportProps {
  /** The dialog; its run goes on after it is closed. */
  open: boolean
  onClose: () => void
  /**
   * Read when the user confirms, so the import takes the folder that is open at that moment.
   */
  assets: RefObject<MyAssetsPanelHandle | null>
  shots: readonly TaskShot[]
  localByShot: EasyMixSelection['localByShot']
  /** While a shot is compared the import goes to that one alone. */
  comparedShotId?: string
  /**
   * Blocks a run just as `importing` does, but does not lock the dialog.
   */
  splitting: boolean
  importing: boolean
  onAdd: (shotId: string, videos: readonly EasyMixLocalVideo[]) => void
  onRunningChange: (running: boolean) => void
}

/** Fills the shots with the videos of the open folder, after asking which ones. */
export function CloudImport({ open, ...props }: CloudImportProps) {
  // Called whether or not the dialog is open, since hooks may not depend on a condition; the modal
  // alone comes and goes.
  const run = useCloudImport(props)
  return open ? <CloudImportModal {...props} onConfirm={run} /> : null
}

function useCloudImport(props: Omit<CloudImportProps, 'open'>) {
  const { assets, shots, localByShot, comparedShotId, splitting, importing, onAdd, onClose, onRunningChange } = props
  const { t } = useI18n()
  const { toast } = useToast()

  const importVideos = async ({ materialScope, shotScope }: CloudImportConfig) => {
    // This early return and those below skip `onClose`, so the dialog stays open and the user can
    // choose differently or try again.
    if (!assets.current?.isReady()) return toast(t('easyMix.cloudImport.loading'))
    // Taken before the wait, so moving to another folder while videos are being collected does not
    // change what is imported.
    const folderId = assets.current.getFolderId()
    const videos = await collectCloudVideosFromFolder(folderId, materialScope)
    if (!videos.length)
      return toast(
        t(materialScope === 'currentOnly' ? 'easyMix.toast.noVideoInCurrent' : 'easyMix.toast.noVideoInFolder'),
      )
    // A compared shot overrides `shotScope` altogether. Otherwise `allShots` takes every shot, and
    // `emptyOnly` takes those whose list in `localByShot` is missing or empty.
    const isWanted = (shotId: string) =>
      comparedShotId ? shotId === comparedShotId : shotScope === 'allShots' || !localByShot[shotId]?.length
    const targetShotIds = new Set(shots.map(({ shotId }) => shotId).filter(isWanted))
    // Nothing is left when `emptyOnly` meets shots that all have videos, or when the compared shot
    // is not in the list.
    if (!targetShotIds.size) return toast(t('easyMix.toast.noEmptyShot'))
    // All shots are passed, and `targetShotIds` limits who receives. Videos are shuffled only for
    // `allShots` without a compared shot; otherwise the longest are given away first, as with
    // lengths 2, 10 and 6, which go out as 10, 6, 2.
    const given = distributeVideosToShots(
      videos,
      shots.map((shot) => ({ shotId: shot.shotId, sort: shot.sort, durationSeconds: shotSeconds(shot) })),
      { targetShotIds, shuffleVideos: !comparedShotId && shotScope === 'allShots' },
    )
    // Grouping makes one `onAdd` call per shot with all its videos. `byShot.size` counts the shots
    // that received something, not those that were wanted: 2 videos for 5 empty shots are reported
    // as 2 shots.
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
  // Returns without a message while an import or a split is going on, or when there are no shots.
  const run = async (config: CloudImportConfig) => {
    if (importing || splitting || !shots.length) return
    onRunningChange(true)
    try {
      await importVideos(config)
    } catch (failure) {
      // A failure gets here before `onClose` is reached, so the dialog remains open with its
      // choice intact.
      toast(t('easyMix.toast.importFailed', { message: userTextOf(failure) }), { tone: 'error' })
    } finally {
      // Also runs after the early returns of `importVideos`; without it the dialog would stay
      // locked after an empty folder.
      onRunningChange(false)
    }
  }
  return run
}

interface CloudImportModalProps extends Pick<CloudImportProps, 'comparedShotId' | 'importing' | 'onClose'> {
  onConfirm: (config: CloudImportConfig) => void
}

/** Begins with the usual choice each time it opens. */
function CloudImportModal({ comparedShotId, importing, onClose, onConfirm }: CloudImportModalProps) {
  const { t } = useI18n()
  const [config, setConfig] = useState(DEFAULT_CLOUD_IMPORT_CONFIG)
  // Escape, the cancel button and the modal's own closing all come through here, so none of them
  // closes the dialog during an import.
  const close = () => {
    if (!importing) onClose()
  }
  useEscape(close)
  const confirm = useOpeningFocus<HTMLButtonElement>()
  // With a compared shot a note replaces the choice of shots, because `shotScope` has no effect
  // then.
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
            ref={confirm}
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
