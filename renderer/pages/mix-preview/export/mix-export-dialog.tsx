/*
 * Collects the folder name, the directory and the video settings for an export, and hands them
 * over in one piece on confirmation. Edits stay in local state until then, so cancelling leaves
 * the caller's settings as they were. The directory starts empty and is filled by the platform's
 * usual one or by the user's choice. The bitrate is kept as text while it is typed, and as a
 * clamped number for everything else.
 */
import { Folder } from 'lucide-react'
import { type ReactNode, useEffect, useState } from 'react'
import {
  clampExportBitrateKbps,
  EXPORT_FPS_OPTIONS,
  EXPORT_RESOLUTION_OPTIONS,
  type ExportVideoSettings,
  exportFrameSize,
  MAX_EXPORT_BITRATE_KBPS,
  MIN_EXPORT_BITRATE_KBPS,
  normalizeExportFps,
} from '../../../../common/export-settings'
import { twoDigits } from '../../../../common/numbers'
import { useI18n } from '../../../i18n/locale'
import { translate } from '../../../i18n/translate'
import { Button } from '../../../ui/kit/button'
import { Modal } from '../../../ui/kit/modal'
import { Segmented } from '../../../ui/kit/tabs'
import { TextInput } from '../../../ui/kit/text-fields'
import { useEscape } from '../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import type { ExportSettings } from './run-export'
import './mix-export-dialog.css'

/** With the date, such as "未命名创意-20250308". */
export function defaultExportFolderName(now = new Date()): string {
  // `getMonth` counts from 0, so March is 2 and needs the 1. All three parts are in local time.
  const date = [now.getFullYear(), now.getMonth() + 1, now.getDate()]
  return `${translate('dialog.export.unnamed')}-${date.map(twoDigits).join('')}`
}

interface MixExportDialogProps {
  /** How many films will be made. */
  count: number
  /**
   * Only the starting values: a later change of this prop does not reach the open dialog.
   */
  video: ExportVideoSettings
  onCancel: () => void
  /**
   * Receives trimmed texts and a bitrate within its limits. `directory` may still be empty.
   */
  onConfirm: (settings: ExportSettings) => void
}

/** Where the films go, and how they are made. Begins afresh each time. */
export function MixExportDialog({ count, video: initialVideo, onCancel, onConfirm }: MixExportDialogProps) {
  const { t } = useI18n()
  // Passed as a function, so React calls it for the first render only, and the name does not
  // change if midnight passes meanwhile.
  const [folderName, setFolderName] = useState(defaultExportFolderName)
  // Empty means that no directory is known yet; the button then shows the text for the default
  // path.
  const [directory, setDirectory] = useState('')
  const [video, setVideo] = useState(initialVideo)
  // Text rather than a number, so that the field can be empty or half typed. `video` keeps the old
  // bitrate in the meantime.
  const [bitrate, setBitrate] = useState(String(initialVideo.bitrateKbps))
  const firstField = useOpeningFocus<HTMLInputElement>()
  useEscape(onCancel)
  useEffect(() => {
    // The answer can arrive after the user has picked a directory, so the updater looks at the
    // current value and fills only an empty one. A failure is ignored: the directory stays empty
    // and the dialog remains usable.
    window.timeline.defaultExportDirectory().then(
      ({ directory: usual }) => setDirectory((chosen) => chosen || usual),
      () => undefined,
    )
  }, [])

  const pickDirectory = async () => {
    // An empty string becomes undefined, so that no default path is given. If the answer is not
    // ok, the earlier directory stays.
    const answer = await window.timeline.pickExportDirectory({ defaultPath: directory || undefined })
    if (answer.ok) setDirectory(answer.directory)
  }
  // Worked out anew on each render, while the field keeps what was typed; leaving the field writes
  // the clamped number back. Clamping during typing would disturb a number such as 8000 at its
  // first digit. An empty field counts as 0 before the clamp.
  const bitrateKbps = clampExportBitrateKbps(Number(bitrate))
  // Does not depend on the field having lost focus, since it takes the clamped number. That number
  // comes after the spread, so it replaces the old bitrate in `video`. A folder name of blanks
  // alone falls back to the dated default.
  const confirm = () =>
    onConfirm({
      folderName: folderName.trim() || defaultExportFolderName(),
      directory: directory.trim(),
      video: { ...video, bitrateKbps },
    })
  // Follows the chosen resolution at once, as `video` changes with each click.
  const { width, height } = exportFrameSize(video)
  return (
    <Modal
      open
      width="520px"
      className="mix-export"
      testId="mix-export-modal"
      closeTestId="mix-export-modal-close"
      title={
        <>
          {t('dialog.export.title')}
          <span className="num" data-testid="mix-export-modal-count">
            {t('dialog.export.summary', { count })}
          </span>
        </>
      }
      onClose={onCancel}
      footer={
        <>
          <Button variant="secondary" data-testid="mix-export-cancel" onClick={onCancel}>
            {t('common.cancel')}
          </Button>
          <Button data-testid="mix-export-confirm" onClick={confirm}>
            {t('dialog.export.confirm')}
          </Button>
        </>
      }
    >
      <Setting label={t('dialog.export.folderName')}>
        <TextInput
          ref={firstField}
          fullWidth
          aria-label={t('dialog.export.folderName')}
          data-testid="mix-export-folder-name"
          value={folderName}
          onChange={(event) => setFolderName(event.target.value)}
        />
      </Setting>
      <Setting label={t('dialog.export.savePath')}>
        <button
          type="button"
          className="ui-select__trigger w-full"
          aria-label={t('dialog.export.pickPath')}
          title={directory || t('dialog.export.pickPath')}
          data-testid="mix-export-directory"
          onClick={pickDirectory}
        >
          <Folder className="i" />
          <span className="cut">{directory || t('dialog.export.defaultPath')}</span>
        </button>
      </Setting>
      <Setting label={t('dialog.export.resolution')}>
        <Segmented
          label={t('dialog.export.resolution')}
          tabs={EXPORT_RESOLUTION_OPTIONS.map(({ id, label }) => ({
            value: id,
            label,
            testId: `mix-export-resolution-${id}`,
          }))}
          value={video.resolution}
          onChange={(resolution) => setVideo({ ...video, resolution })}
        />
        <span className="num" data-testid="mix-export-size">
          {width} × {height}
        </span>
      </Setting>
      <Setting label={t('dialog.export.bitrate')}>
        <TextInput
          type="number"
          className="mix-export__bitrate num"
          aria-label={t('dialog.export.bitrate')}
          min={MIN_EXPORT_BITRATE_KBPS}
          max={MAX_EXPORT_BITRATE_KBPS}
          data-testid="mix-export-bitrate"
          value={bitrate}
          onChange={(event) => setBitrate(event.target.value)}
          onBlur={() => setBitrate(String(bitrateKbps))}
        />
        kbps
      </Setting>
      <Setting label={t('dialog.export.frameRate')}>
        <Segmented
          label={t('dialog.export.frameRate')}
          tabs={EXPORT_FPS_OPTIONS.map((fps) => ({
            value: String(fps),
            label: `${fps}fps`,
            testId: `mix-export-fps-${fps}`,
          }))}
          value={String(video.fps)}
          onChange={(fps) => setVideo({ ...video, fps: normalizeExportFps(Number(fps)) })}
        />
      </Setting>
    </Modal>
  )
}

/**
 * One row of the form. The star is hidden from screen readers, and the label is a plain `span`
 * bound to no field, so each control needs a label of its own. Being a `const` below its user is
 * no problem, because it is read only when the dialog renders, after the module has loaded.
 */
const Setting = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="mix-export__row">
    <span className="mix-export__label">
      <i aria-hidden="true">*</i>
      {label}
    </span>
    <div>{children}</div>
  </div>
)
