import type { CloudItem } from '../../../../common/records/cloud'
import type { ImageBytes } from '../../../../common/records/core'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { askImageGen } from '../ask-image-gen'
import { type AiImageInput, imageTypeOf, isUsableImage } from './ai-image-input'
import { isPicture, thumbnailOf } from './thumbnail'

/** One list of pictures in a form. It is read anew for every change, since answers come late and cross each other. */
export interface ImageSlots {
  max: number
  read: () => readonly AiImageInput[]
  write: (images: readonly AiImageInput[]) => void
}

const newId = () => `${Date.now()}-${Math.random().toString(36).slice(2, 8)}`

const toPicked = ({ id, name, url, coverUrl, spriteUrl }: CloudItem): AiImageInput => ({
  id: `cloud-${id}`,
  name,
  previewUrl: url || coverUrl || spriteUrl || '',
  cloudFileId: id,
  uploading: false,
})

const toBytes = async (file: File, name: string): Promise<ImageBytes> => ({
  name,
  mime: imageTypeOf(file),
  bytes: new Uint8Array(await file.arrayBuffer()),
})

/** Brings pictures into a list and takes them out again. */
export function useImageInputs({ max, read, write }: ImageSlots) {
  const { t } = useI18n()
  const { toast } = useToast()
  const refuse = (text: string) => toast(text, { tone: 'error' })
  const sayFull = () => toast(t('aiImage.toast.maxImages', { max }))

  const upload = async (entries: readonly AiImageInput[], files: readonly File[]) => {
    const placeOf = ({ id }: AiImageInput) => entries.findIndex((entry) => entry.id === id)
    const [answer, thumbnails, isWhole] = await Promise.all([
      askImageGen(async (imageGen) => {
        const images = files.map((file, index) => toBytes(file, entries[index]?.name ?? file.name))
        return imageGen.uploadImages({ images: await Promise.all(images) })
      }),
      Promise.all(files.map(thumbnailOf)),
      Promise.all(entries.map(({ previewUrl }) => isPicture(previewUrl))),
    ])
    const now = read()
    // All of them were removed meanwhile.
    if (!now.some((image) => placeOf(image) >= 0)) return
    const keys = answer.ok ? answer.data.keys : []
    write(
      now.flatMap((image) => {
        const place = placeOf(image)
        if (place < 0) return image
        if (!answer.ok || !isWhole[place]) return []
        return { ...image, uploading: false, key: keys[place], thumbnail: thumbnails[place] }
      }),
    )
    if (!answer.ok) return refuse(answer.error)
    const broken = entries.filter((_, place) => !isWhole[place]).map(({ name }) => name)
    if (broken.length) refuse(t('aiImage.err.broken', { names: broken.join(t('common.commaSep')) }))
  }

  const addFiles = async (files: readonly File[]) => {
    const room = max - read().length
    const taken = files.slice(0, Math.max(0, room))
    const usable = taken.filter(isUsableImage)
    if (usable.length < taken.length) refuse(t('aiImage.err.imageType'))
    if (taken.length < files.length) sayFull()
    if (!usable.length) return
    const entries = usable.map((file) => ({
      id: newId(),
      name: file.name || `image-${Date.now()}.png`,
      previewUrl: URL.createObjectURL(file),
      uploading: true,
    }))
    write([...read(), ...entries])
    await upload(entries, usable)
  }

  return {
    addFiles,
    /** The system's clipboard can hold a picture that the page is not shown. */
    async addFromClipboard() {
      const answer = await askImageGen((imageGen) => imageGen.readClipboardImage())
      if (!answer.ok) return refuse(answer.error)
      if (!answer.data?.bytes.length) return
      const { bytes, mime = 'image/png', name = `clipboard-${Date.now()}.png` } = answer.data
      await addFiles([new File([new Uint8Array(bytes)], name, { type: mime })])
    },
    /** What takes the place of another picture goes to the end of the list. */
    addPicked(items: readonly CloudItem[], replacedId?: string) {
      const kept = read().filter(({ id }) => id !== replacedId)
      const room = max - kept.length
      const fresh = items.filter(({ id, folder }) => !folder && !kept.some(({ cloudFileId }) => cloudFileId === id))
      if (fresh.length > room) sayFull()
      const added = fresh.slice(0, Math.max(0, room))
      if (added.length) write([...kept, ...added.map(toPicked)])
    },
    remove: (removedId: string) => write(read().filter(({ id }) => id !== removedId)),
  }
}
export type ImageInputs = ReturnType<typeof useImageInputs>
