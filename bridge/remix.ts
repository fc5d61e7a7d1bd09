/*
 * Contract for remix tasks and what hangs on them: timelines, rewrites, chat history, template
 * jobs, voices and exports. Most requests are plain, so they resolve with bare data and reject on
 * failure; saveOriginalVideoClips is wrapped and needs a test of `ok` instead. Longer work goes by
 * id: createRewrite gives a rewriteId for getRewrite and cancelRewrite, and submitAiTemplateJob
 * gives a job id for getAiTemplateJob.
 */
import type { CloudItem } from '../common/records/cloud'
import type {
  AiChatHistoryEntry,
  AiTemplateJob,
  AiTemplateRow,
  OriginalClipsProgress,
  OriginalClipsRequest,
  RemixExport,
  RemixTask,
  RewriteRecord,
  RewriteRequest,
  StoredShot,
  WorksPage,
  WorksQuery,
} from '../common/records/remix'
import type { TtsBatchRequest, TtsVoiceCatalog } from '../common/records/voice'
import { built, plain, push, wrapped } from './member'

/**
 * Only the literal true exists, because these plain requests report failure by rejecting; there is
 * no false case to test.
 */
type Done = { ok: true }
/**
 * Leaves the content unchecked by the compiler: a page has to narrow each value itself before
 * using it.
 */
type Json = Record<string, unknown>

/**
 * Some channels differ from their member's name, such as suggestAiFeatures on
 * remix:aiFeatureSuggestions, so search by channel to find the handler. getTask and getEdit pass
 * two arguments in order, not one object. ttsBatchQuery accepts three forms and sends one: ['a',
 * 'b'] becomes { clientUuids: ['a', 'b'] }, an object gives its own list, and no argument gives an
 * empty list. deleteExports takes export ids but deleteExportsByTaskIds takes task ids; both are
 * number[], so the compiler does not catch a mix-up.
 */
export const remix = {
  createBlankTask: plain<(task: { catalogId: number; title: string }) => { taskId: number }>('remix:createBlankTask'),
  getTask:
    plain<(taskId: number, options?: { includeJson?: boolean; includeEditJson?: boolean }) => RemixTask>(
      'remix:getTask',
    ),
  /** A timeline that was saved at one of the known times comes without its project: pages hold it already. */
  getEdit: plain<(taskId: number, knownSavedAt?: readonly string[]) => Json | null>('remix:getEdit'),
  saveEdit: plain<(request: { taskId: number; editJson: Json }) => unknown>('remix:saveEdit'),
  getEasyMix: plain<(taskId: number) => Json | null>('remix:getEasyMix'),
  saveEasyMix: plain<(request: { taskId: number; easyMixJson: Json }) => unknown>('remix:saveEasyMix'),
  listDrafts: plain<(query: WorksQuery) => WorksPage>('remix:listDrafts'),
  renameTask: plain<(request: { taskId: number; title: string }) => Done>('remix:renameTask'),
  deleteTask: plain<(taskId: number) => Done>('remix:deleteTask'),
  batchDeleteTasks: plain<(taskIds: number[]) => Done>('remix:batchDeleteTasks'),
  restoreTask: plain<(taskId: number) => Done>('remix:restoreTask'),
  batchRestoreTasks: plain<(taskIds: number[]) => Done>('remix:batchRestoreTasks'),
  purgeTask: plain<(taskId: number) => Done>('remix:purgeTask'),
  batchPurgeTasks: plain<(taskIds: number[]) => Done>('remix:batchPurgeTasks'),
  saveRewriteShots:
    plain<
      (request: { taskId: number; rewriteShots: StoredShot[]; replaceMode?: boolean }) => Done & { detail?: RemixTask }
    >('remix:saveRewriteShots'),
  resetRewriteShotsFromAsr: plain<(taskId: number) => Done & { detail?: RemixTask }>('remix:resetRewriteShotsFromAsr'),
  createRewrite:
    plain<(request: { taskId: number; request: RewriteRequest }) => { rewriteId: number }>('remix:createRewrite'),
  aiChat: plain<(question: string) => string>('remix:aiChat'),
  suggestAiFeatures:
    plain<(product: { businessName: string; mainProduct: string; category: string }) => string[]>(
      'remix:aiFeatureSuggestions',
    ),
  listAiChatHistory: plain<(taskId: number) => AiChatHistoryEntry[]>('remix:listAiChatHistory'),
  saveAiChatHistory:
    plain<
      (request: {
        /**
         * Names the task; the entry's own id is a separate field in the inner request.
         */
        taskId: number
        /**
         * The id is optional, so an entry can be sent before it has one. Messages travel as a JSON
         * string, so the page serialises them first.
         */
        request: { id?: number; title: string; messagesJson: string; starred?: boolean }
      }) => unknown
    >('remix:saveAiChatHistory'),
  deleteAiChatHistory: plain<(entry: { taskId: number; id: number }) => void>('remix:deleteAiChatHistory'),
  generateAiTemplate:
    plain<(request: { taskId: number; request: Json }) => AiTemplateRow[]>('remix:generateAiTemplate'),
  submitAiTemplateJob: plain<(request: { taskId: number; request: Json }) => string>('remix:submitAiTemplateJob'),
  getAiTemplateJob: plain<(jobId: string) => AiTemplateJob>('remix:getAiTemplateJob'),
  createRewriteChat: plain<(request: { taskId: number; request: Json }) => unknown>('remix:createRewriteChat'),
  getRewrite: plain<(rewriteId: number) => RewriteRecord>('remix:getRewrite'),
  cancelRewrite: plain<(rewriteId: number) => Done>('remix:cancelRewrite'),
  listRewrites: plain<(taskId: number) => RewriteRecord[]>('remix:listRewrites'),
  listTtsVoices: plain<() => TtsVoiceCatalog>('remix:listTtsVoices'),
  ttsBatchCreate: plain<(request: TtsBatchRequest) => unknown>('remix:ttsBatchCreate'),
  ttsBatchQuery: built(
    plain<(query: { clientUuids: string[] }) => unknown>('remix:ttsBatchQuery'),
    (query?: string[] | { clientUuids: string[] }) => ({
      clientUuids: Array.isArray(query) ? query : (query?.clientUuids ?? []),
    }),
  ),
  listWorks: plain<(query: WorksQuery) => WorksPage>('remix:listWorks'),
  recycleTasks: plain<(taskIds: number[]) => Done & { affected: number }>('remix:recycleTasks'),
  createExports: plain<(request: { taskId: number; cloudFileIds: number[] }) => unknown>('remix:createExports'),
  listTaskExports: plain<(taskId: number) => RemixExport[]>('remix:listTaskExports'),
  listTaskExportsBatch:
    plain<(taskIds: number[]) => { taskId: number; items: RemixExport[] }[]>('remix:listTaskExportsBatch'),
  deleteExport: plain<(exportId: number) => Done>('remix:deleteExport'),
  deleteExports: plain<(exportIds: number[]) => Done>('remix:deleteExports'),
  deleteExportsByTaskIds: plain<(taskIds: number[]) => Done>('remix:deleteExportsByTaskIds'),
  saveOriginalVideoClips:
    wrapped<(request: OriginalClipsRequest) => { items: CloudItem[]; errors: string[] }>('remix:saveOriginalClips'),
  onSaveOriginalVideoClipsProgress: push<OriginalClipsProgress>('remix:saveOriginalClipsProgress'),
}
