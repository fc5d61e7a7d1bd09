import type { CloudItem } from '../../../common/records/cloud'

const MAX_COVERS = 5
const countOf = (value: unknown) => Math.max(0, Number(value) || 0)

/** Completes a folder, and all below it, with the counts and covers that its card shows. Files stay as they are. */
export function completeFolder(item: CloudItem): CloudItem {
  if (!item.folder) return item
  const { previewCovers, previewCoverFormats, previewExtraCount, children } = item
  const covers = (previewCovers ?? [])
    .map((url, index) => ({ url, format: previewCoverFormats?.[index] ?? 0 }))
    .filter(({ url }) => url?.trim())
    .slice(0, MAX_COVERS)
  const childFileCount = countOf(item.childFileCount)
  return {
    ...item,
    childFileCount,
    childFolderCount: countOf(item.childFolderCount),
    previewCovers: covers.map(({ url }) => url),
    previewCoverFormats: covers.map(({ format }) => format),
    previewExtraCount: countOf(previewExtraCount ?? childFileCount - covers.length),
    ...(children && { children: children.map(completeFolder) }),
  }
}

export const withCompleteFolders = <T extends { items: CloudItem[] }>(listing: T): T => ({
  ...listing,
  items: (listing?.items ?? []).map(completeFolder),
})
