/*
 * Turns files and clipboard images into images the feedback dialog can show and send. Both entry
 * points check format and size first and answer with either the image or the key of the message
 * that says why not. Each accepted image owns an object URL, which the caller has to revoke.
 */
import type { ImageBytes } from '../../../common/records/core'
import type { I18nKey } from '../../i18n/translate'

export const FEEDBACK_MAX_CHARS = 2000
export const FEEDBACK_MAX_IMAGES = 6
/**
 * 8,388,608 bytes; an image of exactly this size still passes.
 */
export const FEEDBACK_MAX_IMAGE_BYTES = 8 * 1024 * 1024

export interface FeedbackImage extends ImageBytes {
  id: string
  /** An address of the bytes in this page, to be released with the image. */
  previewUrl: string
}

/**
 * A plain string, so callers tell a refusal from an image by `typeof`.
 */
export type ImageRefusal = Extract<I18nKey, 'feedback.unsupportedFormat' | 'feedback.imageTooLarge'>

/**
 * Either the type or the ending is enough: "image/x-ms-bmp" passes by its type, "a.PNG" without a
 * type by its name.
 */
export const isSupportedFeedbackImage = (mime: string, name: string): boolean =>
  /^image\/.*(?:jpeg|jpg|png|webp|gif|bmp)/.test(mime.trim().toLowerCase()) ||
  /\.(?:jpe?g|png|webp|gif|bmp)$/.test(name.toLowerCase())

/**
 * JPEG is not listed because it is the fallback.
 */
const MIME_BY_ENDING: Readonly<Record<string, string>> = {
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
  bmp: 'image/bmp',
}
export function guessFeedbackImageMime(name: string, mime: string): string {
  if (mime.startsWith('image/')) return mime
  return MIME_BY_ENDING[name.toLowerCase().split('.').at(-1) ?? ''] ?? 'image/jpeg'
}

/** Why an image can't be taken; nothing when it can. */
function refusalOf(mime: string, name: string, size: number): ImageRefusal | undefined {
  if (!isSupportedFeedbackImage(mime, name)) return 'feedback.unsupportedFormat'
  return size > FEEDBACK_MAX_IMAGE_BYTES ? 'feedback.imageTooLarge' : undefined
}

function toFeedbackImage({ name, mime, bytes }: ImageBytes): FeedbackImage {
  // The random part is filled up to six characters: 0.5 is "0.i" in base 36, which gives "i00000".
  const id = `${Date.now()}-${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`
  // A copy, since the type of bytes from the bridge allows memory that several threads share.
  const previewUrl = URL.createObjectURL(new Blob([new Uint8Array(bytes)], { type: mime }))
  return { id, name, mime, bytes, previewUrl }
}

export async function readFeedbackImage(file: File): Promise<FeedbackImage | ImageRefusal> {
  // Checked before the bytes are read, so a file that is too large never gets loaded.
  const refusal = refusalOf(file.type, file.name, file.size)
  if (refusal) return refusal
  return toFeedbackImage({
    name: file.name || `image-${Date.now()}.png`,
    mime: guessFeedbackImageMime(file.name || 'image.png', file.type),
    bytes: new Uint8Array(await file.arrayBuffer()),
  })
}

export function takeClipboardImage(image: ImageBytes): FeedbackImage | ImageRefusal {
  // An image without a type is taken for PNG, and so passes the format check.
  const mime = image.mime || 'image/png'
  const name = image.name || `clipboard-${Date.now()}.png`
  return refusalOf(mime, name, image.bytes.length) ?? toFeedbackImage({ name, mime, bytes: image.bytes })
}
