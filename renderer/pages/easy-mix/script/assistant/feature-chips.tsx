/*
 * Offers short selling points as buttons and asks for them by itself or on a click. Business,
 * product and tab form one key; when it changes, a timer waits for a pause in typing and then
 * asks. The key of the latest request is remembered, so an answer overtaken by a request for
 * another key is dropped. Which chips are chosen is read from the form, and a click only passes
 * the chip to the parent.
 */
import { useEffect, useRef, useState } from 'react'
import { useI18n } from '../../../../i18n/locale'
import { classNames } from '../../../../ui/kit/class-names'
import { DotsSpinner } from '../../../../ui/kit/dots-spinner'
import './feature-chips.css'
import { type FeatureSuggestions, suggestFeatures } from './feature-suggestions'
import { hasFeature, type TemplateForm } from './template-form'

const TYPING_PAUSE_MS = 600

interface FeatureChipsProps {
  filled: TemplateForm
  onAdd: (chip: string) => void
}

/** Selling points to choose from. They come by themselves once business and product are named. */
export function FeatureChips({ filled, onAdd }: FeatureChipsProps) {
  const { form, tab } = filled
  const { t } = useI18n()
  const business = form.businessName.trim()
  const product = form.mainProduct.trim()
  const [suggestions, setSuggestions] = useState<FeatureSuggestions>({ chips: [] })
  const [loading, setLoading] = useState(false)
  // A ref, because a running request has to see the latest key and not the one from its own
  // render.
  const askedFor = useRef('')
  const key = [business, product, tab].join('|')

  const suggest = async () => {
    askedFor.current = key
    setLoading(true)
    setSuggestions({ chips: [] })
    const found = await suggestFeatures(business, product, tab)
    // Another product was named meanwhile.
    if (askedFor.current !== key) return
    // A request that returned early leaves loading alone, since the newer one has set it and will
    // clear it.
    setSuggestions(found)
    setLoading(false)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for all that is asked
  useEffect(() => {
    // The key that was asked last is not asked again by itself. The button does that, and needs
    // only a product.
    if (!business || !product || askedFor.current === key) return
    const timer = setTimeout(suggest, TYPING_PAUSE_MS)
    // A new key cancels the pending timer, so quick typing ends in one request.
    return () => clearTimeout(timer)
  }, [key])

  return (
    <div className="feature-chips">
      {suggestions.chips.map((chip) => {
        const isChosen = hasFeature(form.features, chip)
        return (
          <button
            key={chip}
            type="button"
            className={classNames(isChosen && 'is-active')}
            aria-pressed={isChosen}
            onClick={() => onAdd(chip)}
          >
            {chip}
          </button>
        )
      })}
      <button type="button" className="feature-chips__ask link" disabled={!product || loading} onClick={suggest}>
        {loading && <DotsSpinner />}
        {t(loading ? 'scriptAssistant.generating' : 'scriptAssistant.suggest')}
      </button>
      {suggestions.tip && <small>{suggestions.tip}</small>}
    </div>
  )
}
