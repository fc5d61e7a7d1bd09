// Libraries, local media, voices and the upload queue.
import type {
  BackgroundTask,
  CloudItem,
  EasyMixLocalVideo,
  LibraryKind,
  LibraryPage,
  LibraryQuery,
  LocalFile,
  MusicBatchRequest,
  StickerAsset,
  StickerCategory,
  UploadRequest,
  UploadStarted,
} from '../common/records/cloud'
import type { Answer } from '../common/records/compose'
import type { LogLine, PhaseProgress } from '../common/records/core'
import type { UserVoice } from '../common/records/voice'
import { mergeTaskChanges } from '../common/task-changes'
import { built, keptPush, plain, push, record } from './member'

export const tasks = {
  list: plain<() => BackgroundTask[]>('task:list'),
  startVideoUpload: plain<(request: UploadRequest) => UploadStarted>('task:startVideoUpload'),
  startMusicBatch: plain<(request: MusicBatchRequest) => { taskIds: string[] }>('task:startMusicBatch'),
  cancel: plain<(id: string) => { ok: true }>('task:cancel'),
  dismiss: plain<(id: string) => { ok: true }>('task:dismiss'),
  dismissFinished: plain<() => { ok: true }>('task:dismissFinished'),
  onUpdate: keptPush('task:update', 'task:list', mergeTaskChanges),
  /** Root folders just made under `parentId`, before any of their files is queued. */
  onUploadFoldersReady: push<{ parentId: number; folderIds: number[] }>('task:upload-folders-ready'),
}

type LibraryUpload = { canceled: boolean; materialId?: string; filename?: string; errors?: string[] }
export const library = {
  list: record<(query: LibraryQuery) => Answer<{ tagLabels?: string[]; page: LibraryPage }>>('library:list'),
  folders: record<(query: { kind: LibraryKind }) => Answer<{ folders: CloudItem[] }>>('library:folders'),
  createFolder:
    record<(request: { kind: LibraryKind; parentId: number; name: string }) => Answer<{ folder: CloudItem }>>(
      'library:createFolder',
    ),
  upload: built(
    record<
      (request: {
        parentId?: number
      }) => (LibraryUpload & { ok: true; tonemapped?: string[] }) | { ok: false; error: string; tonemapped?: string[] }
    >('library:upload'),
    (request?: { parentId?: number }) => request ?? {},
  ),
  restore: record<(request: { id: string }) => Answer<{ affected: number }>>('library:restore'),
  batchDelete: record<(request: { ids: string[] }) => Answer<{ affected: number }>>('library:batchDelete'),
  batchRestore: record<(request: { ids: string[] }) => Answer<{ affected: number }>>('library:batchRestore'),
  onUploaded: push<{ materialId: string; filename: string }>('library:uploaded'),
}

export const sticker = {
  categories: record<() => Answer<{ categories: StickerCategory[] }>>('sticker:categories'),
  assets:
    record<(query: { sourceCategoryId: number }) => Answer<{ stickers: StickerAsset[]; total: number }>>(
      'sticker:assets',
    ),
}

type NoProducts = { ok: false; error: string }
export const products = {
  list: record<(query?: unknown) => { ok: true; items: []; unsupported: true; message: string }>('products:list'),
  preview: record<(request?: unknown) => NoProducts>('products:preview'),
  composition: record<(request?: unknown) => NoProducts>('products:composition'),
  testComposition: record<(request?: unknown) => NoProducts>('products:testComposition'),
  batchExport: record<(request?: unknown) => NoProducts>('products:batchExport'),
}

export const audioExtract = {
  pickFiles: plain<() => { paths: string[] }>('audioExtract:pickFiles'),
  pickFolder: plain<() => { paths: string[] }>('audioExtract:pickFolder'),
  extract:
    record<
      (request: { paths: string[]; parentId: number }) => Answer<{ uploaded: number; failed: number; errors: string[] }>
    >('audioExtract:extract'),
}

export const musicUpload = {
  pickLocals: plain<() => { paths: string[] }>('musicUpload:pickLocals'),
  fromLink:
    plain<(request: { url: string; parentId: number; vocalSeparate?: boolean }) => { item: CloudItem }>(
      'musicUpload:fromLink',
    ),
  fromLocal:
    plain<
      (request: { paths: string[]; parentId: number; vocalSeparate?: boolean }) => {
        items: CloudItem[]
        errors: string[]
      }
    >('musicUpload:fromLocal'),
  onProgress: push<PhaseProgress>('musicUpload:progress'),
  onLog: push<LogLine>('musicUpload:log'),
}

export const userVoice = {
  list: plain<(query: { keyword: string }) => { voices: UserVoice[]; defaultPreviewText: string }>('userVoice:list'),
  pickFile: record<() => Answer<{ file: LocalFile | null }>>('userVoice:pickFile'),
  createFromFile: record<(file: LocalFile) => Answer<{ voice: UserVoice }>>('userVoice:createFromFile'),
  onProgress: push<PhaseProgress>('userVoice:createProgress'),
  preview: plain<(request: { id: number; text: string }) => { voice: UserVoice }>('userVoice:preview'),
  remove: plain<(id: number) => { ok: true }>('userVoice:remove'),
  saveAudio:
    plain<
      (request: { url: string; fileName?: string }) => { cancelled: true } | { cancelled: false; filePath: string }
    >('userVoice:saveAudio'),
}

type LocalMedia = { id: string; path: string; playUrl: string; durationSeconds: number }
export const easyMix = {
  pickLocalVideos: record<() => Answer<{ videos: EasyMixLocalVideo[] }>>('easyMix:pickLocalVideos'),
  probeLocalVideoPaths:
    record<(request: { paths: string[] }) => Answer<{ videos: EasyMixLocalVideo[]; failed: number }>>(
      'easyMix:probeLocalVideoPaths',
    ),
  prepareLocalVideo:
    record<(request: { id: string; path: string }) => Answer<{ video: EasyMixLocalVideo }>>(
      'easyMix:prepareLocalVideo',
    ),
  buildSprites:
    record<(request: { id: string; path: string }) => Answer<{ spriteUrl: string; indexJson: string }>>(
      'easyMix:buildSprites',
    ),
  pickAvFile: record<(options: { title?: string }) => Answer<{ file: LocalFile | null }>>('easyMix:pickAvFile'),
  cloneVoiceFromLocal:
    record<
      (file: LocalFile) => Answer<{
        id: string
        name: string
        ossKey: string
        previewUrl: string
        durationSeconds: number
        path: string
      }>
    >('easyMix:cloneVoiceFromLocal'),
  importBgmFromLocal: record<(file: LocalFile) => Answer<LocalMedia & { name: string }>>('easyMix:importBgmFromLocal'),
  registerLocalMedia:
    record<(request: { id: string; path: string }) => Answer<LocalMedia>>('easyMix:registerLocalMedia'),
  onAudioImportProgress: push<PhaseProgress>('easyMix:audioImportProgress'),
}
