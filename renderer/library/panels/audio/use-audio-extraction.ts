import { useRef, useState } from 'react'
import { formatAppErrorMessage } from '../../../../common/errors'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { parseExtractLinks } from './parse-extract-links'

interface LinkSources {
  /** Titles of the downloaded films, by path. */
  titles: Record<string, string>
  failures: string[]
}

/** The downloaded film of a shared link; its path is empty when the service has none. */
async function sourceOfLink(url: string): Promise<{ path: string; title: string }> {
  const parsed = await window.smartParse.run({ url, videoOnly: true }).catch(() => undefined)
  if (parsed) {
    const { meta, pipeline } = parsed
    return { path: pipeline.source?.filePath || pipeline.resultFile || '', title: meta.title }
  }
  const { videoPath, mp3Path, title } = await window.watermark.run({ url })
  return { path: videoPath || mp3Path, title }
}

export interface AudioExtractionOptions {
  folderId: number
  onExtracted: () => void
}

/** Takes the sound out of films, from this machine or from shared links, into the open folder. One run at a time. */
export function useAudioExtraction({ folderId, onExtracted }: AudioExtractionOptions) {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  const [running, setRunning] = useState(false)
  const [links, setLinks] = useState({ total: 0, done: 0 })
  const busy = useRef(false)

  const run = async (work: () => Promise<void>) => {
    if (busy.current) return
    busy.current = true
    try {
      await work()
    } finally {
      busy.current = false
      setRunning(false)
      setLinks({ total: 0, done: 0 })
    }
  }

  /** Answers whether any sound was added. */
  const extract = async (paths: string[], titles?: LinkSources['titles']): Promise<boolean> => {
    try {
      const answer = await window.audioExtract.extract({ paths, titles, parentId: folderId })
      if (!answer.ok) toastError(answer.error)
      else if (answer.uploaded > 0) {
        // What did arrive is seen in the list; a file that is missing there has to be named.
        if (answer.errors[0]) toastError(answer.errors[0])
        else toast(t('mixAudio.extractDone', { count: answer.uploaded }), { tone: 'success' })
        onExtracted()
        return true
      } else toastError(answer.errors[0] || t('mixAudio.extractFailed'))
    } catch (failure) {
      toastError(t('mixCloud.toast.uploadFailed', { message: formatAppErrorMessage(failure) }))
    }
    return false
  }

  const extractPicked = (pick: () => Promise<{ paths: string[] }>) =>
    run(async () => {
      const { paths } = await pick()
      if (!paths.length) return
      if (!folderId) return toast(t('mixCloud.toast.pickCatalogFirst'))
      setRunning(true)
      await extract(paths)
    }).catch(toastError)

  const fetchSources = async (urls: string[]): Promise<LinkSources> => {
    const sources: LinkSources = { titles: {}, failures: [] }
    for (const [index, url] of urls.entries()) {
      try {
        const { path, title } = await sourceOfLink(url)
        if (path) sources.titles[path] = title
        else sources.failures.push(url)
      } catch (failure) {
        sources.failures.push(formatAppErrorMessage(failure) || url)
      }
      setLinks({ total: urls.length, done: index + 1 })
    }
    return sources
  }

  /** Answers whether the run has begun, so that the dialog may close. */
  const extractLinks = (text: string): boolean => {
    const urls = parseExtractLinks(text)
    if (!urls.length || busy.current) return false
    if (!folderId) {
      toast(t('mixCloud.toast.pickCatalogFirst'))
      return false
    }
    void run(async () => {
      setRunning(true)
      setLinks({ total: urls.length, done: 0 })
      toast(t('mixAudio.extractParsing'))
      const { titles, failures } = await fetchSources(urls)
      const paths = Object.keys(titles)
      const [first] = failures
      if (!paths.length) {
        toastError(first ? t('mixAudio.extractUrlFailed', { message: first }) : t('mixAudio.extractNoSource'))
        return
      }
      // Said only when something did arrive: otherwise the reason of the failure has to stay.
      if ((await extract(paths, titles)) && failures.length)
        toast(t('mixAudio.extractPartial', { failed: failures.length, total: urls.length }), { tone: 'warning' })
    })
    return true
  }

  return {
    running,
    links,
    extractFiles: () => void extractPicked(window.audioExtract.pickFiles),
    extractFolder: () => void extractPicked(window.audioExtract.pickFolder),
    extractLinks,
  }
}
