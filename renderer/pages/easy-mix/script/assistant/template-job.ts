import type { AiTemplateRow } from '../../../../../common/records/remix'
import { translate } from '../../../../i18n/translate'
import { abortableSleep } from '../../../../voice/tts-retry'

const READ_INTERVAL_MS = 2000
const TIMEOUT_MS = 180_000

/** Has the service write script rows. Nobody hears of its failure after the signal was aborted. */
export async function runAiTemplateJob(
  taskId: number,
  request: Record<string, unknown>,
  signal: AbortSignal,
): Promise<AiTemplateRow[]> {
  const jobId = await window.remix.submitAiTemplateJob({ taskId, request }).catch(() => undefined)
  // The direct way answers late, but works where the queue does not.
  if (!jobId) return signal.aborted ? [] : window.remix.generateAiTemplate({ taskId, request })
  const deadline = Date.now() + TIMEOUT_MS
  while (Date.now() < deadline) {
    await abortableSleep(READ_INTERVAL_MS, signal)
    if (signal.aborted) return []
    const { status, data = [], message } = await window.remix.getAiTemplateJob(jobId)
    if (status === 'SUCCESS') return data
    if (status === 'FAILED') throw new Error(message || translate('scriptAssistant.jobFailed'))
  }
  throw new Error(translate('scriptAssistant.jobTimeout'))
}
