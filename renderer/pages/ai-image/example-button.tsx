import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { useToast } from '../../ui/toast/toast'
import type { AiImageCategory } from './codes'
import { aiImageFormCache, useIsFormEmpty } from './form-cache'
import { PRODUCT_IMAGES } from './forms/form-images'
import { useImageInputs } from './images/use-image-inputs'
import { REFERENCE_SLOTS, replacementSlots } from './replace/replace-images'
import productJar from './samples/product-jar.webp'
import productSerum from './samples/product-serum.webp'

async function sampleFile(url: string, name: string): Promise<File> {
  const answer = await fetch(url)
  return new File([await answer.blob()], name, { type: 'image/webp' })
}

function useExample(): (category: AiImageCategory) => Promise<void> {
  const { t } = useI18n()
  const { toastError } = useToast()
  const inputs = {
    1: useImageInputs(PRODUCT_IMAGES[1]),
    2: useImageInputs(PRODUCT_IMAGES[2]),
    3: useImageInputs(PRODUCT_IMAGES[3]),
  }
  const references = useImageInputs(REFERENCE_SLOTS)
  const replacements = useImageInputs(replacementSlots(() => {}))

  const fillReplacement = async () => {
    const form = aiImageFormCache[4]
    const [product, scene] = await Promise.all([
      sampleFile(productSerum, t('aiImage.example.serumFile')),
      sampleFile(productJar, t('aiImage.example.jarFile')),
    ])
    form.set({ ...form.create() })
    // The text waits for the reference image, which comes last: other products would make it void.
    const uploads = [replacements.addFiles([product])]
    form.set({ pendingPrompt: t('aiImage.example.demand', { one: '图1', two: '图2' }) })
    uploads.push(references.addFiles([scene]))
    await Promise.all(uploads)
  }
  const fillProduct = async (category: 1 | 2 | 3) => {
    const isJar = category === 2
    const file = isJar
      ? await sampleFile(productJar, t('aiImage.example.jarFile'))
      : await sampleFile(productSerum, t('aiImage.example.serumFile'))
    const texts = {
      productName: t(isJar ? 'aiImage.example.jarName' : 'aiImage.example.serumName'),
      instruction: t(isJar ? 'aiImage.example.jarText' : 'aiImage.example.serumText'),
      // Pictures of the user's own, put in place of the example, bring their own texts.
      ownTexts: [],
      understood: true,
    }
    if (category === 1) aiImageFormCache[1].set({ ...aiImageFormCache[1].create(), ...texts, sizeCode: 1 })
    else if (category === 2)
      aiImageFormCache[2].set({ ...aiImageFormCache[2].create(), ...texts, sceneTypes: [1, 2, 5] })
    else aiImageFormCache[3].set({ ...aiImageFormCache[3].create(), ...texts, sizeCode: 1, colorSchemeCode: 3 })
    await inputs[category].addFiles([file])
  }
  return async (category) => {
    try {
      await (category === 4 ? fillReplacement() : fillProduct(category))
    } catch (failure) {
      toastError(failure)
    }
  }
}

/** Fills an empty form, so that a press on its own button already shows what the tool does. */
export function ExampleButton({ category }: { category: AiImageCategory }) {
  const { t } = useI18n()
  const fill = useExample()
  if (!useIsFormEmpty(category)) return null
  return (
    <Button variant="soft" size="sm" className="ai-message__example" onClick={() => void fill(category)}>
      {t('aiImage.example.use')}
    </Button>
  )
}
