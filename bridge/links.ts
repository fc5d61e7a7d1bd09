// From share links and reference videos to tasks.
import type {
  CloneCreateRequest,
  CloneMixRequest,
  CloneModel,
  ClonePlayback,
  CloneSplitRequest,
  CloneSplitResult,
  CloneTask,
  CloneTrackRequest,
  TaskListQuery,
} from '../common/records/clone'
import type { CloudItem, LocalFile } from '../common/records/cloud'
import type { LogLine, PhaseProgress } from '../common/records/core'
import type {
  AiChatReply,
  AiChatRequest,
  RemakeResult,
  RemakeSource,
  SmartParseRequest,
  SmartParseResult,
  WatermarkResult,
} from '../common/records/remix'
import { built, lastingPush, plain, push, unwrapped } from './member'

/**
 * The stored item together with its duration, which three of the clone requests answer.
 */
type Imported = { item: CloudItem; duration: number }

/**
 * sourceFromLink is unwrapped while the others are plain. Its handler has to answer an { ok, data
 * } envelope, which invokeOk opens: the page gets the data, or an Error that holds the user's text
 * alone. Changing the style on one side only would break this, since a bare answer without `ok`
 * counts as a failure.
 */
export const clone = {
  models: plain<() => CloneModel[]>('clone:models'),
  pickSourceVideo:
    plain<
      () => { cancelled: true } | { cancelled: false; path: string; name: string; duration: number; previewUrl: string }
    >('clone:pickSourceVideo'),
  splitSourceVideo: plain<(request: CloneSplitRequest) => CloneSplitResult>('clone:splitSourceVideo'),
  sourceFromLink: unwrapped<(request: { parentId: number; url: string }) => Imported>('clone:sourceFromLink'),
  create: plain<(request: CloneCreateRequest) => CloneTask>('clone:create'),
  pickTrack:
    plain<
      (request: { parentId: number; kind: 'voice' | 'bgm' }) => { cancelled: true } | (Imported & { cancelled: false })
    >('clone:pickTrack'),
  importTrack: plain<(request: CloneTrackRequest) => Imported>('clone:importTrack'),
  list: plain<(query?: number | TaskListQuery) => { items: CloneTask[]; total: number }>('clone:list'),
  get: plain<(taskId: number) => CloneTask>('clone:get'),
  delete: plain<(taskId: number) => unknown>('clone:delete'),
  clear: plain<() => unknown>('clone:clear'),
  batchDelete: plain<(ids: number[]) => unknown>('clone:batchDelete'),
  batchRestore: plain<(ids: number[]) => unknown>('clone:batchRestore'),
  batchPurge: plain<(ids: number[]) => unknown>('clone:batchPurge'),
  savePlayback: built(
    plain<(request: { taskId: number; playback: ClonePlayback }) => CloneTask>('clone:savePlayback'),
    (taskId: number, playback: ClonePlayback) => ({ taskId, playback }),
  ),
  exportMix:
    plain<(request: CloneMixRequest) => { cancelled: true } | { cancelled: false; saved: string }>('clone:exportMix'),
}

/**
 * Three views without arguments: listItems gives rows with ids, listPairs only word and
 * suggestion, listWords only the words.
 */
export const riskWords = {
  listItems: plain<() => { id: number; word: string; suggestion: string; platform: string }[]>('riskWords:listItems'),
  listPairs: plain<() => { word: string; suggestion: string }[]>('riskWords:listPairs'),
  listWords: plain<() => string[]>('riskWords:listWords'),
}

/**
 * run and cancel fail differently: run rejects with text fit for the user, cancel with the
 * platform's error, prefix included. cancel takes no argument, so it cannot name one run among
 * several.
 */
export const remake = {
  run: unwrapped<(source: RemakeSource) => RemakeResult>('remake:run'),
  cancel: plain<() => { ok: true }>('remake:cancel'),
  onProgress: push<PhaseProgress>('remake:progress'),
}

/**
 * Log lines and progress are two subscriptions, each with its own remover, so a page that leaves
 * has to call both.
 */
export const watermark = {
  run: unwrapped<(request: { url: string }) => WatermarkResult>('watermark:run'),
  onLog: push<LogLine>('watermark:log'),
  onProgress: push<PhaseProgress>('watermark:progress'),
}

/**
 * Both pushes are lasting: subscribing returns nothing, so a listener cannot be taken off again.
 * Subscribe once per page; a second onLog call adds a second listener, and each line is then
 * handled twice. pickLocal may answer null, so test it before using the file.
 */
export const smartParse = {
  run: unwrapped<(request: SmartParseRequest) => SmartParseResult>('smart-parse:run'),
  pickLocal: plain<() => LocalFile | null>('smart-parse:pick-local'),
  refreshCookie: plain<() => { file: string; refreshed: boolean; cookieCount: number }>('smart-parse:refresh-cookie'),
  onLog: lastingPush<LogLine>('smart-parse:log'),
  onProgress: lastingPush<PhaseProgress>('smart-parse:progress'),
}

/**
 * Plain, so a failed chat rejects and the caller has to catch it.
 */
export const aiChat = { send: plain<(request: AiChatRequest) => AiChatReply>('ai:chat') }
