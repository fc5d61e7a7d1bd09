import type { LibraryItem } from '../../../../common/records/cloud'
import type { EasyMixBgm } from '../document/records'

export const BGM_ALL_TAG = '全部'
export const BGM_DEFAULT_TAG = 'VLOG'
export const BGM_PREFERRED_TAGS = ['会员热榜', '推荐音乐', '最新', '卡点', '抖音热门']

/** All first, then what users look for most, then the rest as the library has it. */
export function orderBgmTags(labels: readonly string[]): string[] {
  const given = new Set(labels.map((label) => label.trim()).filter(Boolean))
  const preferred = [...BGM_PREFERRED_TAGS, BGM_DEFAULT_TAG].filter((tag) => given.has(tag))
  return [...new Set([BGM_ALL_TAG, ...preferred, ...given])]
}

/** The tag shown once the library has told its own. */
export function keepBgmTag(tag: string, tags: readonly string[]): string {
  return [tag, BGM_DEFAULT_TAG].find((wished) => tags.includes(wished)) ?? BGM_ALL_TAG
}

export const libraryMusicToBgm = (items: readonly LibraryItem[]): EasyMixBgm[] =>
  items.flatMap(({ id, name, file, preview, duration, cover }) => {
    const url = file || preview
    if (!url) return []
    const known = { id: String(id), name: name || 'BGM', url, durationSeconds: duration || 0 }
    return [{ ...known, ...(cover && { coverUrl: cover }), source: 'catalog' as const }]
  })
