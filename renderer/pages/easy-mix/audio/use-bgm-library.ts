import { useCallback, useEffect, useRef, useState } from 'react'
import type { EasyMixBgm } from '../document/records'
import { BGM_ALL_TAG, BGM_DEFAULT_TAG, keepBgmTag, libraryMusicToBgm, orderBgmTags } from './bgm-tags'

const SEARCH_DELAY_MS = 350

/** The music library as the user searches it. A late answer gives way to the newest request. */
export function useBgmLibrary() {
  const [filter, setFilter] = useState({ text: '', tag: BGM_DEFAULT_TAG })
  const [tags, setTags] = useState<readonly string[]>([BGM_ALL_TAG])
  const [tracks, setTracks] = useState<readonly EasyMixBgm[]>([])
  const [loading, setLoading] = useState(false)
  const [hasFailed, setHasFailed] = useState(false)
  const requests = useRef(0)
  const timer = useRef(0)
  /** What the last search was for. Any other filter starts the next one, also a tag that the answer has corrected. */
  const asked = useRef<typeof filter>(undefined)

  const search = useCallback(async (wished: { text: string; tag: string }, quietly = false) => {
    clearTimeout(timer.current)
    const request = ++requests.current
    asked.current = wished
    setFilter(wished)
    if (!quietly) setLoading(true)
    const keyword = wished.text.trim()
    const tag = wished.tag.trim()
    try {
      const answer = await window.library.list({
        kind: 'music',
        ...(keyword && { keyword }),
        ...(tag && tag !== BGM_ALL_TAG && { mood: tag, tag }),
      })
      if (request !== requests.current) return
      setTracks(answer.ok ? libraryMusicToBgm(answer.page.items) : [])
      setHasFailed(!answer.ok)
      if (!answer.ok || !answer.tagLabels) return
      const known = orderBgmTags(answer.tagLabels)
      setTags(known)
      const kept = { ...wished, tag: keepBgmTag(wished.tag, known) }
      if (kept.tag !== wished.tag) setFilter(kept)
    } catch {
      if (request !== requests.current) return
      setTracks([])
      setHasFailed(true)
    } finally {
      if (request === requests.current) setLoading(false)
    }
  }, [])

  useEffect(() => {
    if (filter === asked.current) return
    timer.current = window.setTimeout(() => void search(filter), SEARCH_DELAY_MS)
    return () => clearTimeout(timer.current)
  }, [filter, search])
  return { ...filter, tags, tracks, loading, hasFailed, setFilter, search }
}
