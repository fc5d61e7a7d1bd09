import { defaultError } from '../../../common/errors'
import type { RemixTask } from '../../../common/records/remix'
import { postJson } from '../../core/backend-client'
import { assertTexts } from '../../core/moderation'
import { pollUntilSettled } from '../../core/waiting'
import { REMIX_API } from '../paths'
import { getTask } from '../remix/task-documents'
import type { RemakeJob, SourceVideo } from './job'
import type { SourceFiles } from './upload-source'

const POLLS = 60
const RECOGNISING = '识别口播…'

/** Creates the task and waits for its speech recognition, which gets a second chance. */
export async function createRecognisedTask(
  { title, link }: SourceVideo,
  files: SourceFiles,
  { catalogId, signal, report }: RemakeJob,
): Promise<RemixTask> {
  report('create', 72, '创建任务…')
  await assertTexts('remix.create', [{ dataId: 'title', text: title }])
  const request = { catalogId, title, sourceType: link ? 2 : 1, sourceUrl: link, ...files }
  const recognise = async () => {
    signal.throwIfAborted()
    const { taskId } = await postJson<RemixTask>(REMIX_API.newTask, request)
    return pollUntilSettled({
      times: POLLS,
      signal,
      read(round) {
        report('asr', Math.min(99, 80 + Math.round((round / POLLS) * 19)), RECOGNISING)
        return getTask(taskId, { includeJson: false })
      },
      isSettled: ({ taskStatus }) => taskStatus === 1 || taskStatus === 2,
    })
  }

  report('asr', 78, RECOGNISING)
  const first = await recognise()
  if (first?.taskStatus === 1) return first
  report('asr_retry', 78, '重试中...')
  const second = await recognise()
  if (second?.taskStatus === 1) return second
  throw defaultError(second ? '语音识别失败，请重试' : '语音识别超时，请稍后重试')
}
