/*
 * Loads the models on offer and keeps the form in step with them. The form's store is the source
 * of the chosen code and resolution, and an effect writes corrected values back to it.
 */
import { useCallback, useEffect, useState } from 'react'
import type { CloneModel } from '../../../../common/records/clone'
import { useStore } from '../../../ui/store'
import { useToast } from '../../../ui/toast/toast'
import { reasonOf } from '../document/ask'
import type { ReplicateForm } from '../document/replicate-form'

export interface VideoModels {
  /** Empty until they are known. */
  models: readonly CloneModel[]
  /** The one that the next task gets. */
  model: CloneModel | undefined
  load: () => Promise<void>
}

/**
 * Undefined when no entry is supported, or when there are no prices.
 */
const firstSupported = ({ prices }: CloneModel): string | undefined =>
  prices.find(({ supported }) => supported === 1)?.resolution

const supports = ({ prices }: CloneModel, resolution: string): boolean =>
  prices.some((entry) => entry.resolution === resolution && entry.supported === 1)

/** The models on offer. The form always names one of them, and a resolution that it has. */
export function useVideoModels(form: ReplicateForm): VideoModels {
  const { toastError } = useToast()
  const [models, setModels] = useState<readonly CloneModel[]>([])
  const modelCode = useStore(form.store, (state) => state.modelCode)
  const resolution = useStore(form.store, (state) => state.resolution)
  // A code that is not in the list falls back to the first model; an empty list gives undefined.
  const model = models.find((entry) => entry.modelCode === modelCode) ?? models[0]

  const load = useCallback(async () => {
    try {
      // A failure leaves the list as it was.
      setModels(await window.clone.models())
    } catch (failure) {
      toastError(reasonOf(failure, 'aiFilm.err.loadModels'))
    }
  }, [toastError])
  useEffect(() => void load(), [load])

  useEffect(() => {
    // Until the list is there, the form keeps its stored choice.
    if (!model) return
    // With 1080P chosen and a model that supports 480P and 720P, listed in that order, this sets
    // 480P. A model without a supported entry leaves the resolution alone. The corrected value
    // passes the check on the next run, so the effect settles.
    form.set({
      modelCode: model.modelCode,
      resolution: supports(model, resolution) ? resolution : (firstSupported(model) ?? resolution),
    })
  }, [form, model, resolution])
  return { models, model, load }
}
