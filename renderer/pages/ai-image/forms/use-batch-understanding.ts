import { useEffect, useState } from 'react'
import { askImageGen } from '../ask-image-gen'
import { aiImageFormCache } from '../form-cache'
import { type AiImageInput, isImageReady, toImageInput } from '../images/ai-image-input'

const MOST_TRIES = 3
const RETRY_MS = 1500

const form = aiImageFormCache[1]
const hasNoText = ({ id }: AiImageInput) => !form.state.batchInstructions[id]?.trim()

/** Writes a text for every product that has none, one after the other. Answers the picture that is being read. */
export function useBatchUnderstanding(images: readonly AiImageInput[]): string | undefined {
  const [readId, setReadId] = useState<string>()
  const signature = images
    .filter(isImageReady)
    .map(({ id }) => id)
    .join()

  useEffect(() => {
    let isOver = false
    const tries = new Map<string, number>()
    const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

    /** Answers whether a text came. */
    const read = async (image: AiImageInput): Promise<boolean> => {
      setReadId(image.id)
      const answer = await askImageGen((imageGen) => imageGen.understand({ genType: 1, ...toImageInput([image]) }))
      if (isOver) return false
      setReadId(undefined)
      const text = answer.ok ? (answer.data?.sellingPointsText ?? '').trim() : ''
      const { batchInstructions } = form.state
      if (text && hasNoText(image)) form.set({ batchInstructions: { ...batchInstructions, [image.id]: text } })
      return text !== ''
    }
    const readAll = async () => {
      const ids = signature.split(',')
      for (;;) {
        const left = form.state.batchImages.filter(
          (image) => ids.includes(image.id) && hasNoText(image) && (tries.get(image.id) ?? 0) < MOST_TRIES,
        )
        if (!left.length) return
        let failed = false
        for (const image of left) {
          const came = await read(image)
          if (isOver) return
          if (came) continue
          tries.set(image.id, (tries.get(image.id) ?? 0) + 1)
          failed = true
        }
        if (failed) await wait(RETRY_MS)
        if (isOver) return
      }
    }
    if (signature) void readAll()
    return () => {
      isOver = true
      setReadId(undefined)
    }
  }, [signature])
  return readId
}
