import type { AssetPickerKind } from '../../../library/asset-picker/cloud-asset-picker'

export type SlotKind = AssetPickerKind
export type FilledSlotKind = Exclude<SlotKind, 'source'>

/** Under this name pickers and this page share the chosen project. */
export const PROJECT_KEY = 'ai-film'

/** The slots that take pictures: where the form keeps them, and their texts when empty and filled. */
export const IMAGE_SLOTS = [
  { kind: 'product', field: 'products', empty: 'aiFilm.slot.addProduct', label: 'aiFilm.slot.product' },
  { kind: 'person', field: 'persons', empty: 'aiFilm.slot.addPerson', label: 'aiFilm.slot.person' },
  { kind: 'background', field: 'backgrounds', empty: 'aiFilm.slot.addBackground', label: 'aiFilm.slot.background' },
] as const

type ImageSlot = (typeof IMAGE_SLOTS)[number]
export type ImageSlotKind = ImageSlot['kind']

export const imageSlot = (kind: ImageSlotKind): ImageSlot =>
  IMAGE_SLOTS.find((slot) => slot.kind === kind) ?? IMAGE_SLOTS[0]

export const slotLabelKey = (kind: FilledSlotKind) =>
  kind === 'voice'
    ? ('aiFilm.slot.referenceAudio' as const)
    : kind === 'bgm'
      ? ('aiFilm.slot.bgm' as const)
      : imageSlot(kind).label
