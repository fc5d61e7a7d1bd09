import { useCallback, useEffect, useRef, useState } from 'react'
import { failureText } from '../../common/errors'
import type { UserVoice } from '../../common/records/voice'
import { useLatest } from '../ui/use-latest'
import { usePollWhile } from './use-poll-while'
import { isUserVoicePending, listUserVoices } from './user-voices'

export interface UserVoiceList {
  voices: UserVoice[]
  loading: boolean
  /** Empty when all is well. The voices loaded before stay. */
  error: string
  defaultPreviewText: string
  reload: (quietly?: boolean) => Promise<void>
}

/** The user's cloned voices, kept fresh while one is still being made. */
export function useUserVoices(keyword = '', pollWhilePending = true, enabled = true): UserVoiceList {
  const [list, setList] = useState<{ voices: UserVoice[]; defaultPreviewText: string }>({
    voices: [],
    defaultPreviewText: '',
  })
  const [loading, setLoading] = useState(false)
  const [error, setError] = useState('')
  const latestKeyword = useLatest(keyword)
  const loads = useRef(0)

  const reload = useCallback(
    async (quietly = false) => {
      const load = ++loads.current
      if (!quietly) {
        setLoading(true)
        setError('')
      }
      try {
        const { voices, defaultPreviewText } = await listUserVoices(latestKeyword.current)
        if (load === loads.current) {
          setList({ voices, defaultPreviewText })
          setError('')
        }
      } catch (failure) {
        const text = failureText(failure) || '声音克隆列表加载失败'
        if (load === loads.current) setError(text)
      }
      if (load === loads.current) setLoading(false)
    },
    [latestKeyword],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies: another keyword asks again
  useEffect(() => {
    if (enabled) void reload()
  }, [reload, enabled, keyword])
  // An answer that takes longer than the pause between two looks must not be overtaken by the next question.
  const look = () => {
    if (!loading) void reload()
  }
  usePollWhile(look, enabled && pollWhilePending && list.voices.some(isUserVoicePending))

  return { ...list, loading, error, reload }
}
