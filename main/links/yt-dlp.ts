// The download program that knows many more platforms. It may or may not be installed.
import { execFile } from 'node:child_process'
import { copyFile, readdir } from 'node:fs/promises'
import path from 'node:path'
import { promisify } from 'node:util'
import { defaultError } from '../../common/errors'
import { endWithApplication } from '../../platform/system/end-with-application'
import { resolveFfmpegExecutable } from '../media/ffmpeg-path'

const PROBE_LIMIT_MS = 60_000
const DOWNLOAD_LIMIT_MS = 10 * 60_000
const MAX_OUTPUT_BYTES = 64 * 1024 ** 2
const run = promisify(execFile)

export interface ProgramRun {
  /** The job's own folder. */
  folder: string
  cookieFile?: string
  signal: AbortSignal
  limitMs?: number
}
export interface ProbedVideo {
  _type?: string
  /** Missing when picture and sound lie apart. */
  url?: string
  ext?: string
  title?: string
  uploader?: string
  duration?: number
  thumbnail?: string
}

async function runYtDlp(link: string, options: string[], { folder, cookieFile, signal, limitMs }: ProgramRun) {
  const cookies: string[] = []
  if (cookieFile) {
    // The program writes its cookie file back.
    const own = path.join(folder, 'cookies.txt')
    await copyFile(cookieFile, own)
    cookies.push('--cookies', own)
  }
  // Behind "--" no link can pass for an option.
  const args = ['--ignore-config', '--no-playlist', ...cookies, ...options, '--', link]
  const limits = { signal, timeout: limitMs, killSignal: 'SIGKILL', maxBuffer: MAX_OUTPUT_BYTES } as const
  try {
    const running = run('yt-dlp', args, { cwd: folder, windowsHide: true, ...limits })
    endWithApplication(running.child)
    return (await running).stdout
  } catch (failure) {
    const { code, stderr } = failure as { code?: unknown; stderr?: string }
    if (code === 'ENOENT') throw defaultError('未安装 yt-dlp')
    const complaint = stderr?.trim().split('\n').at(-1)
    throw complaint ? defaultError(complaint) : failure
  }
}

export async function probeWithYtDlp(link: string, job: ProgramRun): Promise<ProbedVideo> {
  const printed = await runYtDlp(link, ['--dump-single-json'], { limitMs: PROBE_LIMIT_MS, ...job })
  const video: ProbedVideo = JSON.parse(printed)
  if (video._type === 'playlist') throw defaultError('链接包含多个视频，请使用单个视频的链接')
  return video
}

/** Answers where the video lies in the job's folder. */
export async function downloadWithYtDlp(link: string, job: ProgramRun): Promise<string> {
  const output = path.join(job.folder.replaceAll('%', '%%'), 'video.%(ext)s')
  const programs = path.dirname(resolveFfmpegExecutable())
  const options = ['--ffmpeg-location', programs, '--merge-output-format', 'mp4', '--output', output]
  await runYtDlp(link, options, { limitMs: DOWNLOAD_LIMIT_MS, ...job })
  const name = (await readdir(job.folder)).find((file) => /^video\.\w+$/.test(file))
  if (!name) throw new Error('yt-dlp 没有下载到视频')
  return path.join(job.folder, name)
}
