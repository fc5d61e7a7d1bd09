// From a share link to the video behind it, without the backend: the platform's own page first, a download program after it.

import { randomBytes } from 'node:crypto'
import { rm } from 'node:fs/promises'
import path from 'node:path'
import { defaultError } from '../../common/errors'
import type { LogLine, PhaseProgress } from '../../common/records/core'
import type { SmartParseResult } from '../../common/records/remix'
import { reasonOf } from '../core/failures'
import { safeFileName } from '../core/safe-name'
import { cancellable, waitFor } from '../core/waiting'
import { downloadIntoFolder } from '../media/download'
import { moveIntoFolder } from '../media/export-files'
import { probeMedia } from '../media/probe'
import { inWorkFolder } from '../media/work-folders'
import { findCookieFile } from './cookie-files'
import { readCookieJar } from './cookie-jar'
import { ensureFreshDouyinCookie } from './douyin-cookies'
import { downloadsFolder } from './downloads-folder'
import { mediaHeaders, type PlatformName, platformOf, requireShareLink } from './platforms'
import { readSharePage } from './read-share-page'
import { downloadWithYtDlp, type ProbedVideo, probeWithYtDlp } from './yt-dlp'

const COOKIE_MAX_AGE_MS = 50 * 60_000

export interface ParseOptions {
  onProgress?(progress: PhaseProgress): void
  onLog?(line: LogLine): void
  isCancelled?(): boolean
}
interface Job {
  link: string
  platform: PlatformName | undefined
  cookieFile: string | undefined
  signal: AbortSignal
  report(phase: string, percent: number, label: string): void
}
type Meta = SmartParseResult['meta']
interface Found {
  meta: Meta
  filePath: string
}

/** `url` may be a whole share text. The video stays for some days in a folder of the application. */
export function parseShareLink(
  url: string,
  { onProgress, onLog = () => undefined, isCancelled }: ParseOptions = {},
): Promise<SmartParseResult> {
  return cancellable(isCancelled, async (signal) => {
    const link = requireShareLink(url)
    const platform = platformOf(link)
    const report: Job['report'] = (phase, percent, label) =>
      onProgress?.({ phase, percent: Math.floor(percent), label })
    if (platform === 'douyin') {
      report('cookie', 5, '准备访问抖音…')
      const refresh = ensureFreshDouyinCookie({ maxAgeMs: COOKIE_MAX_AGE_MS, onLog })
      // Its failure is in the log, and the page may open without cookies.
      await waitFor(refresh, signal).catch(() => signal.throwIfAborted())
    }
    const job = { link, platform, cookieFile: platform && findCookieFile(platform), signal, report }
    const { meta, filePath } = await findVideo(job, onLog)
    report('done', 100, '解析完成')
    return { meta, pipeline: { source: { filePath, fileName: path.basename(filePath), durationSec: 0 } } }
  })
}

async function findVideo(job: Job, onLog: (line: LogLine) => void): Promise<Found> {
  const roads = job.platform ? [throughPage, throughYtDlp] : [throughYtDlp]
  const reasons: string[] = []
  for (const road of roads) {
    try {
      return await road(job)
    } catch (failure) {
      job.signal.throwIfAborted()
      reasons.push(reasonOf(failure))
      onLog({ level: 'warn', text: `链接解析未成功：${reasons.at(-1)}` })
    }
  }
  throw defaultError(`视频解析失败：${reasons[0]}`)
}

async function throughPage(job: Job): Promise<Found> {
  const { link, cookieFile, signal, report } = job
  report('parse', 15, '打开视频页面…')
  const cookies = cookieFile ? await readCookieJar(cookieFile) : []
  const { urls, title, author, durationSec, coverUrl } = await readSharePage(link, { cookies, signal })
  const meta = { ...describe(job), title, author, durationSec, coverUrl }
  return { meta, filePath: await downloadFirst(job, urls, fileNameFor(title, 'mp4')) }
}

function throughYtDlp(job: Job): Promise<Found> {
  const { link, cookieFile, signal, report } = job
  return inWorkFolder(async (folder) => {
    report('parse', 20, '解析链接…')
    const video = await probeWithYtDlp(link, { folder, cookieFile, signal })
    const fileName = fileNameFor(video.title, video.ext)
    const direct = video.url ? await download(job, video.url, fileName).catch(() => signal.throwIfAborted()) : undefined
    if (direct) return { meta: describe(job, video), filePath: direct }

    report('download', 30, '下载视频…')
    const filePath = await downloadWithYtDlp(link, { folder, cookieFile, signal })
    const name = path.format({ name: path.parse(fileName).name, ext: path.extname(filePath) })
    return { meta: describe(job, video), filePath: await moveIntoFolder(filePath, await downloadsFolder(), name) }
  })
}

const describe = ({ link, platform }: Job, video: ProbedVideo = {}): Meta => ({
  platform: platform ?? new URL(link).hostname,
  url: link,
  title: video.title ?? '',
  author: video.uploader ?? '',
  durationSec: video.duration ?? 0,
  coverUrl: video.thumbnail ?? '',
})

/** Titles repeat, so a random part keeps files apart. */
const fileNameFor = (title = '', extension = 'mp4') =>
  `${safeFileName(title, 'video')}-${randomBytes(4).toString('hex')}.${/^\w{2,4}$/.test(extension) ? extension : 'mp4'}`

/** The first address that gives the film; when all are refused, the last reason counts. */
async function downloadFirst(job: Job, urls: string[], name: string): Promise<string> {
  const [url = '', ...others] = urls
  if (!others.length) return download(job, url, name)
  return download(job, url, name).catch(() => {
    job.signal.throwIfAborted()
    return downloadFirst(job, others, name)
  })
}

async function download({ link, signal, report }: Job, url: string, name: string): Promise<string> {
  const onProgress = (received: number, total: number) =>
    report('download', 30 + 65 * (received / total || 0), '下载视频…')
  const headers = mediaHeaders(link)
  const filePath = await downloadIntoFolder(url, await downloadsFolder(), name, { headers, signal, onProgress })
  try {
    // Platforms answer some requests with a page of text in the video's place.
    const { hasVideo, hasAudio } = await probeMedia(filePath)
    if (hasVideo || hasAudio) return filePath
    throw defaultError('下载的文件不是视频')
  } catch (failure) {
    await rm(filePath, { force: true })
    throw failure
  }
}
