/*
 * Keeps the images of the current report and adds to them from files, a file dialog or the system
 * clipboard. Additions run one after another in a chain of promises, and each remembers the number
 * of the report it was started for. Closing the report raises that number, so late results are
 * released instead of shown. An image's object URL is revoked when the image is removed, cleared
 * or dropped.
 */
import { useEffect, useMemo, useRef, useState } from 'react'
import type { Bridge } from '../../../bridge/objects'
import { translate } from '../../i18n/translate'
import { useToast } from '../../ui/toast/toast'
import {
  FEEDBACK_MAX_IMAGES,
  type FeedbackImage,
  type ImageRefusal,
  readFeedbackImage,
  takeClipboardImage,
} from './feedback-images'

const release = (images: readonly FeedbackImage[]) => {
  for (const { previewUrl } of images) URL.revokeObjectURL(previewUrl)
}

/** The screenshots of a report. Additions wait for one another, so that together they never pass the limit. */
export function useFeedbackImages() {
  const { toast } = useToast()
  const [images, setImages] = useState<readonly FeedbackImage[]>([])
  // The list as it stands now. Operations that run later read it here, since `images` is fixed at
  // the time of drawing.
  const held = useRef(images)
  const lastAddition = useRef(Promise.resolve())
  /** Counts the reports; an image that comes after its report was closed is dropped. */
  const report = useRef(0)

  const operations = useMemo(() => {
    const hold = (next: readonly FeedbackImage[]) => {
      held.current = next
      setImages(next)
    }
    // With two images held and eight wanted it shows the limit message and answers 4. A full list
    // answers 0.
    const hasRoom = (wanted: number) => {
      const room = FEEDBACK_MAX_IMAGES - held.current.length
      if (wanted > room) toast(translate('feedback.maxImages', { count: FEEDBACK_MAX_IMAGES }))
      return room
    }
    const take = (read: readonly (FeedbackImage | ImageRefusal)[], reportOfRead: number) => {
      const passed = read.filter((image) => typeof image !== 'string')
      // The report was closed during the read. Its refusals are not shown either.
      if (reportOfRead !== report.current) {
        release(passed)
        return
      }
      for (const image of read) if (typeof image === 'string') toast(translate(image))
      hold([...held.current, ...passed])
    }
    const inTurn = (add: (forReport: number) => Promise<void>) => {
      const forReport = report.current
      // The `catch` keeps the chain going; after a rejection no later addition would run.
      lastAddition.current = lastAddition.current.then(() => add(forReport)).catch((failure) => toast(failure))
    }
    const addFiles = (files: readonly File[]) => {
      if (!files.length) return
      inTurn(async (forReport) => {
        // The room is counted when the turn comes, so images of earlier additions are already
        // included.
        const taken = files.slice(0, hasRoom(files.length))
        take(await Promise.all(taken.map(readFeedbackImage)), forReport)
      })
    }
    return {
      addFiles,
      /** Asks the user for files of this machine. */
      async choose() {
        const { feedback }: Partial<Bridge> = window
        const forReport = report.current
        const answer = await feedback?.pickImages?.()
        // The report may have been closed while the user was choosing.
        if (!answer || forReport !== report.current) return
        // These files carry no type, so their format is told from the name.
        if (answer.ok) addFiles(answer.data.map(({ name, bytes }) => new File([new Uint8Array(bytes)], name)))
        else toast(answer.error, { tone: 'error' })
      },
      addFromClipboard() {
        const { feedback }: Partial<Bridge> = window
        if (!feedback?.readClipboardImage) return
        inTurn(async (forReport) => {
          // A full list saves the read of the clipboard.
          if (!hasRoom(1)) return
          const answer = await feedback.readClipboardImage()
          if (!answer.ok) toast(answer.error || translate('feedback.readClipboardFailed'))
          else if (answer.data?.bytes) take([takeClipboardImage(answer.data)], forReport)
        })
      },
      remove(id: string) {
        release(held.current.filter((image) => image.id === id))
        hold(held.current.filter((image) => image.id !== id))
      },
      clear() {
        // Raised first, so that every read still under way counts as belonging to an old report.
        report.current += 1
        release(held.current)
        hold([])
      },
    }
  }, [toast])

  // The cleanup releases the images at unmount, and also when a different `toast` makes the
  // operations anew.
  useEffect(() => operations.clear, [operations])
  return { images, ...operations }
}
