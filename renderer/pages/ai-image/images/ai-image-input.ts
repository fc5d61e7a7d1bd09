import type { ImageInput } from '../../../../common/records/image-gen'

/** A picture that a form works on. */
export interface AiImageInput {
  id: string
  name: string
  /** An object address for local files. */
  previewUrl: string
  /** Takes the place of an object address at the next start, which no longer knows it. */
  thumbnail?: string
  uploading: boolean
  /** Of the uploaded picture; a picture of the drive has its file id instead. */
  key?: string
  cloudFileId?: number
}

export const isImageReady = ({ uploading, key, cloudFileId }: AiImageInput): boolean =>
  !uploading && Boolean(key || cloudFileId)

/** How a request names pictures. */
export const toImageInput = (images: readonly AiImageInput[]): ImageInput => ({
  inputImages: images.flatMap(({ key }) => key ?? []),
  inputCloudFileIds: images.flatMap(({ cloudFileId }) => cloudFileId ?? []),
})

const FORMATS = /jpeg|jpg|png|bmp|webp/
const TYPES_BY_ENDING = {
  png: 'image/png',
  webp: 'image/webp',
  bmp: 'image/bmp',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
} as const

const typeByName = (name: string): string | undefined =>
  TYPES_BY_ENDING[name.split('.').at(-1)?.toLowerCase() as keyof typeof TYPES_BY_ENDING]

type FileFacts = Pick<File, 'name' | 'type' | 'size'>

export const isUsableImage = ({ name, type, size }: FileFacts): boolean =>
  size > 0 && ((type.startsWith('image/') && FORMATS.test(type)) || (name.includes('.') && Boolean(typeByName(name))))

export const imageTypeOf = ({ name, type }: FileFacts): string =>
  type.startsWith('image/') ? type : (typeByName(name) ?? 'image/jpeg')
