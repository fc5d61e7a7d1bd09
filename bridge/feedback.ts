/*
 * Sends user feedback with its images; all three requests answer in an envelope, so `ok` comes
 * before any id, image or null clipboard.
 */
import type { ImageBytes } from '../common/records/core'
import { wrapped } from './member'

export const feedback = {
  submit: wrapped<(report: { content: string; images: ImageBytes[] }) => { id: number }>('feedback:submit'),
  /** Empty when the dialog was closed. */
  pickImages: wrapped<() => ImageBytes[]>('feedback:pickImages'),
  readClipboardImage: wrapped<() => ImageBytes | null>('feedback:readClipboardImage'),
}
