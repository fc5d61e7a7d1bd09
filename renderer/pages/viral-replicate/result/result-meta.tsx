/*
 * Shows the facts of a finished film as label and value pairs. What the task records comes first,
 * and the form's choice fills in where it records nothing. The ratio and resolution settled this
 * way also give the pixel size when the caller passes none.
 */
import type { CloneTask } from '../../../../common/records/clone'
import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import type { ReplicateFormState } from '../document/replicate-form'
import { ratioLabel, resolutionLabel } from '../settings/labels'
import { resultPixelSize } from '../tasks/task-facts'

const KIBIBYTE = 1024

/**
 * Zero and missing both give a dash. From 1048576 bytes on the text is in megabytes, so 1572864
 * gives 1.50 MB; 300 bytes round to 0 KB.
 */
function fileSizeText(bytes = 0): string {
  if (!bytes) return '-'
  return bytes >= KIBIBYTE ** 2 ? `${(bytes / KIBIBYTE ** 2).toFixed(2)} MB` : `${Math.round(bytes / KIBIBYTE)} KB`
}

/**
 * Without a match this is an empty string, so the || chain in ResultMeta moves on; a.mp4?x=1 gives
 * mp4.
 */
const endingOf = (name: string | undefined): string => /\.(\w{2,5})(?:[?#]|$)/.exec(name ?? '')?.[1] ?? ''

interface ResultMetaProps {
  task: CloneTask
  form: Pick<ReplicateFormState, 'ratio' | 'resolution'>
  size: { width: number; height: number } | undefined
}

/** What the finished file is like. */
export function ResultMeta({ task, form, size }: ResultMetaProps) {
  const { t } = useI18n()
  const { resultFile, resultUrl } = task
  const ratio = task.ratio || form.ratio
  const resolution = task.resolution || form.resolution
  const { width, height } = size ?? resultPixelSize(resolution, ratio)
  const format = resultFile?.extension || endingOf(resultFile?.name) || endingOf(resultUrl) || 'mp4'
  const facts: [I18nKey, string][] = [
    ['aiFilm.meta.size', `${width}x${height}`],
    ['aiFilm.meta.format', format.replace('.', '').toUpperCase()],
    ['aiFilm.meta.resolution', resolutionLabel(resolution)],
    ['aiFilm.meta.ratio', ratioLabel(ratio)],
    ['aiFilm.meta.fileSize', fileSizeText(resultFile?.fileSize)],
  ]
  return (
    <p className="result-meta num">
      {facts.map(([key, value]) => (
        <span key={key}>
          {t(key)}
          <b>{value}</b>
        </span>
      ))}
    </p>
  )
}
