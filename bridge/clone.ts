/*
 * Contract between pages and the main side for clone tasks. Each entry is plain data that names a
 * channel, a calling style and the types on both sides; pageSide later turns it into the function
 * a page calls. Nearly all entries are plain, so they resolve with bare data and reject with the
 * platform's error.
 */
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
import type { CloudItem } from '../common/records/cloud'
import { built, plain, unwrapped } from './member'

/**
 * Shared by sourceFromLink, pickTrack and importTrack; pickTrack adds `cancelled: false`, so item
 * and duration can be read only after that flag is tested.
 */
type Imported = { item: CloudItem; duration: number }

/**
 * A key becomes the page's method name, while the channel string is what really travels, so
 * renaming one leaves the other as it was. savePlayback takes two arguments but sends one:
 * savePlayback(7, p) invokes its channel with { taskId: 7, playback: p }.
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
