import { useCallback, useEffect, useRef, useState } from 'react'
import type { StickerAsset, StickerCategory } from '../../../../common/records/cloud'
import type { Answer } from '../../../../common/records/compose'
import { useI18n } from '../../../i18n/locale'

/** The stickers by category. Each list is asked for once; one that failed, again at the next look or retry. */
export function useStickerCatalog(active: boolean) {
  const { t } = useI18n()
  const [categories, setCategories] = useState<readonly StickerCategory[]>([])
  const [categoryId, setCategoryId] = useState(0)
  const [stickers, setStickers] = useState<ReadonlyMap<number, readonly StickerAsset[]>>(new Map())
  const [state, setState] = useState({ loading: true, error: '' })
  const loaded = useRef(false)
  const request = useRef(0)
  const [turn, setTurn] = useState(0)
  const isQuiet = useRef(false)

  /** Runs one request at a time: a later one takes the place of those before. */
  const load = useCallback(
    async <Data>(ask: () => Promise<Answer<Data>>, take: (data: Data) => void) => {
      const current = ++request.current
      if (!isQuiet.current) setState({ loading: true, error: '' })
      isQuiet.current = false
      const answer = await ask().catch((failure: Error) => ({ ok: false as const, error: failure.message }))
      if (current !== request.current) return
      setState({ loading: false, error: answer.ok ? '' : answer.error || t('common.loadFailed') })
      if (answer.ok) take(answer)
    },
    [t],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies: another turn asks again
  useEffect(() => {
    if (!active || loaded.current) return
    void load(window.sticker.categories, ({ categories: known }) => {
      loaded.current = true
      setCategories(known)
      setCategoryId((now) =>
        known.some(({ sourceCategoryId }) => sourceCategoryId === now) ? now : (known[0]?.sourceCategoryId ?? 0),
      )
    })
  }, [active, load, turn])

  const known = stickers.has(categoryId)
  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useEffect(() => {
    if (!active || categoryId <= 0 || known) return
    void load(
      () => window.sticker.assets({ sourceCategoryId: categoryId }),
      (answer) => setStickers((now) => new Map(now).set(categoryId, answer.stickers)),
    )
  }, [active, categoryId, known, load, turn])

  // A category that was just chosen is about to load.
  const loading = state.loading || (categoryId > 0 && !known && !state.error)
  const retry = (quietly: boolean) => {
    isQuiet.current = quietly
    setTurn(turn + 1)
  }
  return {
    categories,
    categoryId,
    setCategoryId,
    stickers: stickers.get(categoryId) ?? [],
    loading,
    error: known ? '' : state.error,
    retry,
  }
}
