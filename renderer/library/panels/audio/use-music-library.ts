import { useCallback, useEffect, useRef, useState } from 'react'
import type { LibraryItem } from '../../../../common/records/cloud'
import { useI18n } from '../../../i18n/locale'

/** Heads the tags and stands for none of them. In Chinese, as all tags come. */
export const ALL_TAGS_LABEL = '全部'

export const musicTagsWithAll = (labels: readonly string[]): string[] => [
  ALL_TAGS_LABEL,
  ...labels.map((label) => label.trim()).filter((label) => label && label !== ALL_TAGS_LABEL),
]

const SEARCH_DELAY_MS = 280

interface Tracks {
  items: readonly LibraryItem[]
  loading: boolean
  error: string
}

/** The shared music catalogue, by tag and searched text. It asks only while it is on screen. */
export function useMusicLibrary({
  panelActive,
  shown,
  search,
}: {
  panelActive: boolean
  shown: boolean
  search: string
}) {
  const { t } = useI18n()
  const [tags, setTags] = useState<readonly string[]>([ALL_TAGS_LABEL])
  const [tag, setTag] = useState(ALL_TAGS_LABEL)
  const [tracks, setTracks] = useState<Tracks>({ items: [], loading: true, error: '' })
  const request = useRef(0)
  const keyword = search.trim()

  const takeTags = useCallback((labels: readonly string[] | undefined) => {
    if (!labels) return
    const known = musicTagsWithAll(labels)
    setTags(known)
    setTag((now) => (known.includes(now) ? now : ALL_TAGS_LABEL))
  }, [])

  const knowsTags = tags.length > 1
  useEffect(() => {
    if (!panelActive || knowsTags) return
    window.library.list({ kind: 'music' }).then(
      (answer) => answer.ok && takeTags(answer.tagLabels),
      () => {},
    )
  }, [panelActive, knowsTags, takeTags])

  const load = useCallback(
    async (quietly = false) => {
      const current = ++request.current
      if (!quietly) setTracks((now) => ({ ...now, loading: true, error: '' }))
      const wanted = tag === ALL_TAGS_LABEL ? undefined : tag
      const query = { kind: 'music', keyword: keyword || undefined, mood: wanted, tag: wanted } as const
      const answer = await window.library
        .list(query)
        .catch((failure: Error) => ({ ok: false as const, error: failure.message }))
      if (current !== request.current) return
      if (!answer.ok)
        return setTracks((now) => ({ ...now, loading: false, error: answer.error || t('common.loadFailed') }))
      takeTags(answer.tagLabels)
      setTracks({ items: answer.page.items, loading: false, error: '' })
    },
    [tag, keyword, takeTags, t],
  )

  const searched = useRef(keyword)
  useEffect(() => {
    if (!shown) return
    // Typing waits for a pause; a tag or a look at the library does not.
    const delay = searched.current === keyword ? 0 : SEARCH_DELAY_MS
    searched.current = keyword
    const timer = setTimeout(() => void load(), delay)
    return () => clearTimeout(timer)
  }, [shown, keyword, load])

  return { tags, tag, setTag, ...tracks, reload: (quietly: boolean) => void load(quietly) }
}
