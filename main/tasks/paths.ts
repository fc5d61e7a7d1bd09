// Every backend path of these services; a backend that names one otherwise needs changes only here.
const REMIX = '/api/remix'
const CLONE = '/api/clone'
const RISK_WORDS = '/api/risk-words'

export const REMIX_API = {
  newTask: `${REMIX}/task`,
  newBlankTask: `${REMIX}/task/create-blank`,
  taskBySource: `${REMIX}/task/by-source`,
  works: `${REMIX}/works`,
  drafts: `${REMIX}/drafts`,
  recycleTasks: `${REMIX}/task/recycle`,
  deleteTasks: `${REMIX}/task/batch-delete`,
  restoreTasks: `${REMIX}/task/batch-restore`,
  purgeTasks: `${REMIX}/task/batch-purge`,
  exportsOfTasks: `${REMIX}/task/exports/batch`,
  deleteExportsOfTasks: `${REMIX}/task/exports/batch-delete`,
  deleteExports: `${REMIX}/exports/batch-delete`,
  aiChat: `${REMIX}/ai-chat`,
  aiFeatures: `${REMIX}/ai-feature-suggestions`,
  ttsVoices: `${REMIX}/tts/voices`,
  ttsBatch: `${REMIX}/tts/batch`,
  ttsBatchQuery: `${REMIX}/tts/batch/query`,
  task: (id: number) => `${REMIX}/task/${id}`,
  /** The API log leaves this path out: its documents are large and are saved every few seconds. */
  edit: (taskId: number) => `${REMIX}/task/${taskId}/edit`,
  easyMix: (taskId: number) => `${REMIX}/task/${taskId}/easy-mix`,
  title: (taskId: number) => `${REMIX}/task/${taskId}/title`,
  rewriteShots: (taskId: number) => `${REMIX}/task/${taskId}/rewrite-shots`,
  resetRewriteShots: (taskId: number) => `${REMIX}/task/${taskId}/rewrite-shots/reset`,
  exports: (taskId: number) => `${REMIX}/task/${taskId}/exports`,
  newRewrite: (taskId: number) => `${REMIX}/task/${taskId}/rewrite`,
  newRewriteChat: (taskId: number) => `${REMIX}/task/${taskId}/rewrite-chat`,
  rewrites: (taskId: number) => `${REMIX}/task/${taskId}/rewrites`,
  rewrite: (id: number) => `${REMIX}/rewrite/${id}`,
  cancelRewrite: (id: number) => `${REMIX}/rewrite/${id}/cancel`,
  aiTemplate: (taskId: number) => `${REMIX}/task/${taskId}/ai-template`,
  newAiTemplateJob: (taskId: number) => `${REMIX}/task/${taskId}/ai-template/async`,
  aiTemplateJob: (jobId: string) => `${REMIX}/ai-template/result/${encodeURIComponent(jobId)}`,
  aiChatHistory: (taskId: number) => `${REMIX}/task/${taskId}/ai-chat/history`,
  aiChatEntry: (taskId: number, id: number) => `${REMIX}/task/${taskId}/ai-chat/history/${id}`,
}

export const CLONE_API = {
  models: `${CLONE}/models`,
  newTask: `${CLONE}/task`,
  tasks: `${CLONE}/task/list`,
  clearTasks: `${CLONE}/task/clear`,
  deleteTasks: `${CLONE}/task/batch-delete`,
  restoreTasks: `${CLONE}/task/batch-restore`,
  purgeTasks: `${CLONE}/task/batch-purge`,
  task: (id: number) => `${CLONE}/task/${id}`,
  playback: (id: number) => `${CLONE}/task/${id}/playback`,
}

export const RISK_WORDS_API = {
  items: `${RISK_WORDS}/items`,
  pairs: `${RISK_WORDS}/pairs`,
  words: `${RISK_WORDS}/words`,
}
