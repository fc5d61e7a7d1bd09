/*
 * Contract for the material library: listing, folders, uploads and the recycle steps. Requests use
 * the record style and so resolve with a record whose `ok` tells success from failure. onUploaded
 * is a push that reports a material apart from any upload call.
 */
import type { CloudItem, LibraryKind, LibraryPage, LibraryQuery } from '../common/records/cloud'
import type { Answer } from '../common/records/compose'
import { built, push, record } from './member'

/**
 * `canceled` has one l here, unlike `cancelled` in the clone and cloud contracts. It comes with
 * `ok: true`, so a good answer may still hold no materialId.
 */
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
        /**
         * Optional, and so is the whole request on the page's side: upload() sends {} and upload({
         * parentId: 4 }) sends that object unchanged, so the handler is given an object either
         * way.
         */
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
