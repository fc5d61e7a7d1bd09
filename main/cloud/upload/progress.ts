import { objects } from '../../../bridge/objects'
import type { UploadProgress } from '../../../common/records/cloud'
import { broadcast } from '../../core/channels'

export const emitUploadProgress = (progress: UploadProgress): void =>
  broadcast(objects.cloud.onUploadProgress, progress)

export type Report = (phase: UploadProgress['phase'], percent: number, label: string) => void

/** Tells every window and the caller, once for each change that can be seen. */
export function progressReport(
  file: Pick<UploadProgress, 'fileName' | 'index' | 'total'>,
  onProgress?: (progress: UploadProgress) => void,
): Report {
  let shown: UploadProgress | undefined
  return (phase, exactPercent, label) => {
    const percent = Math.floor(exactPercent)
    if (shown?.phase === phase && shown.percent === percent && shown.label === label) return
    shown = { ...file, phase, label, percent }
    emitUploadProgress(shown)
    onProgress?.(shown)
  }
}
