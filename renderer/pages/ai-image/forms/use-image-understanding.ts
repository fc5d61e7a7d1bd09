import { useEffect, useState } from 'react'
import { askImageGen } from '../ask-image-gen'
import { type FormCache, type ProductForm, type ProductText, setProduct, useCachedFormState } from '../form-cache'
import { isImageReady, toImageInput } from '../images/ai-image-input'

/** More pictures tell nothing new. */
const MOST_IMAGES = 3
/** Several pictures are mostly added one shortly after the other. */
const WAIT_MS = 800

/** The user's own words stay; otherwise what the pictures tell, if anything. */
const mergeText = (current: string, isOwn: boolean, told: string): string =>
  isOwn && current.trim() ? current : told.trim() ? told : current

/**
 * Reads the pictures of a form once and fills its texts with what they tell. Answers whether that is under way.
 * A failure only leaves the texts to the user.
 */
export function useImageUnderstanding<Form extends ProductForm>(
  genType: 1 | 2 | 3,
  form: FormCache<Form>,
  fills: readonly ProductText[],
  enabled = true,
): boolean {
  const { images, understood, reuseTaskIds } = useCachedFormState(form)
  const uploaded = images.filter(({ key }) => key)
  const taken = [...uploaded, ...images.filter(({ key }) => !key)].slice(0, MOST_IMAGES)
  const isWanted = enabled && !understood && !reuseTaskIds.length && images.length > 0 && images.every(isImageReady)
  const request = isWanted ? JSON.stringify({ genType, ...toImageInput(taken) }) : ''
  const [answered, setAnswered] = useState('')

  useEffect(() => {
    if (!request) return
    let isOver = false
    const timer = setTimeout(async () => {
      const answer = await askImageGen((imageGen) => imageGen.understand(JSON.parse(request)))
      if (isOver) return
      setAnswered(request)
      if (!answer.ok) return
      const { productName = '', sellingPointsText = '' } = answer.data ?? {}
      const told = { productName, instruction: sellingPointsText }
      const { state } = form
      const texts = fills.map((name) => [name, mergeText(state[name], state.ownTexts.includes(name), told[name])])
      setProduct(form, { ...Object.fromEntries(texts), understood: true })
    }, WAIT_MS)
    return () => {
      isOver = true
      clearTimeout(timer)
    }
  }, [request, form, fills])
  return request !== '' && request !== answered
}
