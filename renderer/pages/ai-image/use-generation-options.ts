import { useCallback, useEffect, useRef, useState } from 'react'
import type { ImageGenOptions } from '../../../common/records/image-gen'
import { useToast } from '../../ui/toast/toast'
import { askImageGen } from './ask-image-gen'

/** What the backend can generate with. A failed look leaves what was known. */
export function useGenerationOptions() {
  const { toast } = useToast()
  const [options, setOptions] = useState<ImageGenOptions>()
  const [error, setError] = useState('')
  const request = useRef(0)
  const load = useCallback(
    async (quietly = false) => {
      const current = ++request.current
      if (!quietly) setError('')
      const answer = await askImageGen((imageGen) => imageGen.options())
      if (current !== request.current) return
      if (answer.ok) return setOptions(answer.data)
      if (quietly) return
      setError(answer.error)
      toast(answer.error, { tone: 'error' })
    },
    [toast],
  )
  useEffect(() => {
    void load()
    return () => void request.current++
  }, [load])
  return { options, error, load }
}
