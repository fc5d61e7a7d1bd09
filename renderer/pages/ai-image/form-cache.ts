// What the user put into the forms. It outlives the page, so that leaving it loses nothing.
import { useSyncExternalStore } from 'react'
import { Store, useStore } from '../../ui/store'
import type { AiImageCategory } from './codes'
import type { AiImageInput } from './images/ai-image-input'

interface SentForm {
  /** Earlier tasks that this request repeats, until its pictures change. */
  reuseTaskIds: readonly number[]
  /** Marks the form while its request is under way. */
  submission: object | null
}

export type ProductText = 'productName' | 'instruction'

export interface ProductForm extends SentForm {
  images: readonly AiImageInput[]
  productName: string
  instruction: string
  /** Written or chosen by the user: what the pictures tell does not replace it. */
  ownTexts: readonly ProductText[]
  /** The pictures have been read. They are read again only after all of them are gone. */
  understood: boolean
  sizeCode: number
}
export interface HotCoverFormState extends ProductForm {
  mode: 'single' | 'batch'
  /** One product each. */
  batchImages: readonly AiImageInput[]
  /** By the id of the picture. */
  batchInstructions: Readonly<Record<string, string>>
  generateCount: number
}
export interface ProductSetFormState extends ProductForm {
  /** In the order of choosing; never empty. */
  sceneTypes: readonly number[]
  insightMode: boolean
}
export interface DetailPageFormState extends ProductForm {
  languageCode: number
  colorSchemeCode: number
  generateCount: number
}
export interface ImageReplaceFormState extends SentForm {
  referenceImages: readonly AiImageInput[]
  replacementImages: readonly AiImageInput[]
  /** What to do with each reference image, by its id. */
  prompts: Readonly<Record<string, string>>
  /** Written before there was a reference image. */
  pendingPrompt: string
  referenceSizes: Readonly<Record<string, { width: number; height: number }>>
  /** The reference image whose text is shown; the first one when it is gone. */
  activeId: string
  /** The picture whose chips are marked: 1 is the reference image, the others follow. 0 for none. */
  activeMention: number
  helpWrite: HelpWriteRun | null
  /** What went wrong or looks wrong, by the id of the reference image. */
  remarks: Readonly<Record<string, Remark>>
  submitError: string
}
/** Texts that the AI is writing, all at once. */
interface HelpWriteRun {
  /** Tells this run from a later one. */
  run: object
  /** Reference images that still wait for their text. */
  writing: readonly string[]
  total: number
}
export interface Remark {
  /** One of our own, shown in the language of the moment. */
  message?: `aiImage.warn.${'placeholder' | 'target'}` | `aiImage.err.${'helpWrite' | 'noPrompt'}`
  /** What the service said, or the passage that the message is about. */
  text: string
  isWarning: boolean
}

const createSentForm = (): SentForm => ({ reuseTaskIds: [], submission: null })
const createProductForm = (): ProductForm => ({
  ...createSentForm(),
  images: [],
  productName: '',
  instruction: '',
  ownTexts: [],
  understood: false,
  sizeCode: 0,
})
export const createHotCoverState = (): HotCoverFormState => ({
  ...createProductForm(),
  mode: 'single',
  batchImages: [],
  batchInstructions: {},
  generateCount: 1,
})
export const createProductSetState = (): ProductSetFormState => ({
  ...createProductForm(),
  sceneTypes: [1],
  insightMode: false,
})
export const createDetailPageState = (): DetailPageFormState => ({
  ...createProductForm(),
  languageCode: 0,
  colorSchemeCode: 0,
  generateCount: 1,
})
export const createImageReplaceState = (): ImageReplaceFormState => ({
  ...createSentForm(),
  referenceImages: [],
  replacementImages: [],
  prompts: {},
  pendingPrompt: '',
  referenceSizes: {},
  activeId: '',
  activeMention: 0,
  helpWrite: null,
  remarks: {},
  submitError: '',
})

/** One kept form. */
export class FormCache<State extends SentForm> {
  readonly store: Store<State>

  constructor(
    readonly create: () => State,
    private readonly imagesOf: (state: State) => readonly AiImageInput[],
    private readonly textOf: (state: State) => string,
  ) {
    this.store = new Store(create())
  }

  get state(): State {
    return this.store.state
  }

  /** Nothing in it would be lost. */
  get isEmpty(): boolean {
    return !this.imagesOf(this.state).length && !this.textOf(this.state).trim()
  }

  /** Previews of local files take memory until they are given back. */
  set(change: Partial<State>): void {
    const before = this.imagesOf(this.state)
    this.store.set(change)
    const kept = new Set(this.imagesOf(this.state).map(({ previewUrl }) => previewUrl))
    for (const { previewUrl } of before)
      if (previewUrl.startsWith('blob:') && !kept.has(previewUrl)) URL.revokeObjectURL(previewUrl)
  }

  /** Holds the form while it is sent. What the page has put into it meanwhile is not touched afterwards. */
  async whileSending(send: () => Promise<Partial<State> | undefined>): Promise<void> {
    if (this.state.submission) return
    const submission = {}
    this.set({ submission } as Partial<State>)
    let change: Partial<State> | undefined
    try {
      change = await send()
    } finally {
      if (this.state.submission === submission) this.set({ ...change, submission: null } as Partial<State>)
    }
  }
}

/** For what the first three forms have in common. */
export const setProduct = <Form extends ProductForm>(form: FormCache<Form>, change: Partial<ProductForm>): void =>
  form.set(change as Partial<Form>)

export const useCachedFormState = <State extends SentForm>({ store }: FormCache<State>): State =>
  useStore(store, (state) => state)

const textOfProduct = ({ productName, instruction }: ProductForm) => productName + instruction

export const aiImageFormCache = {
  1: new FormCache(createHotCoverState, ({ images, batchImages }) => [...images, ...batchImages], textOfProduct),
  2: new FormCache(createProductSetState, ({ images }) => images, textOfProduct),
  3: new FormCache(createDetailPageState, ({ images }) => images, textOfProduct),
  4: new FormCache(
    createImageReplaceState,
    ({ referenceImages, replacementImages }) => [...referenceImages, ...replacementImages],
    ({ pendingPrompt }) => pendingPrompt,
  ),
}

export const useIsFormEmpty = (category: AiImageCategory): boolean =>
  useSyncExternalStore(aiImageFormCache[category].store.subscribe, () => aiImageFormCache[category].isEmpty)
