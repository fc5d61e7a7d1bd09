// Reads FFmpeg's standard error: what is banner and progress, what tells a cause, what only repeats that something failed.

import { DISK_FULL } from '../core/failures'
import { cut } from '../core/log-payload'
import { REINSTALL_HINT } from './ffmpeg-path'

const FFMPEG_STDERR_NOISE =
  /^(?:frame=|size=|time=|bitrate=|speed=|out_time|dup=|drop=|Press \[q\]|Stream #|Stream mapping|Input #|Output #|Duration:|Metadata:|Major brand|Minor version|Compatible brands|creation_time|handler_name|encoder\s*:|vendor_id|configuration:|built with|libav|libsw|libpostproc|ffmpeg version)/
const FFMPEG_GENERIC_TAIL =
  /^(?:conversion failed!?|error opening output files?:.*|error opening input files:.*|error while opening encoder.*|error initializing output stream.*|error reinitializing filters!?)$/i
const FFMPEG_ERRORISH =
  /error|invalid|failed|cannot|can't|could not|no such file|not found|unknown|unrecognized|unsupported|denied|unable|missing|no space|out of memory|too long|too many|corrupt|truncated|does not contain/i
const FFMPEG_CASCADE = /terminating thread with error|conversion failed/i
const FFMPEG_ISSUEISH = new RegExp(`${FFMPEG_ERRORISH.source}|warning|deprecated`, 'i')

const FFMPEG_FAILURE_LINE_MAX = 180
const FFMPEG_LOG_STDERR_MAX_CHARS = 4000
const LOGGED_LINES = 30

/** A failed run of the render; the message is for the user, `stderr` is everything the program said. */
export class FfmpegExecutionError extends Error {
  override readonly name = 'FfmpegExecutionError'
  constructor(
    message: string,
    readonly stderr: string,
  ) {
    super(message)
  }
}

export const filterFfmpegStderrNoise = (stderr = ''): string[] =>
  stderr
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line && !FFMPEG_STDERR_NOISE.test(line))

export const ffmpegStderrHasIssues = (stderr: string): boolean =>
  filterFfmpegStderrNoise(stderr).some((line) => FFMPEG_ISSUEISH.test(line))

export const formatFfmpegStderrForLog = (stderr: string): string =>
  cut(filterFfmpegStderrNoise(stderr).slice(-LOGGED_LINES).join('\n'), FFMPEG_LOG_STDERR_MAX_CHARS)

/** FFmpeg may end well although the last of its output found no room. */
export const hasLostOutput = (stderr: string): boolean => /No space left on device|Error writing trailer/.test(stderr)

const INTERRUPTED = '合成被系统中断，可能是内存不足，请关闭其他程序后重试'

/** The one or two lines that say why a run failed. */
export function summarizeFfmpegFailure(stderr: string, code: number | null = null): string {
  const useful = filterFfmpegStderrNoise(stderr).filter((line) => !FFMPEG_GENERIC_TAIL.test(line))
  const errors = useful.filter((line) => FFMPEG_ERRORISH.test(line))
  const causes = errors.filter((line) => !FFMPEG_CASCADE.test(line))
  const telling = [causes, errors, useful].find((lines) => lines.length) ?? []
  const text = telling
    .slice(-2)
    .map((line) => cut(line, FFMPEG_FAILURE_LINE_MAX))
    .join('；')
  if (text) return `FFmpeg 合成失败：${text}`
  // Systems that run out of memory end programs by a signal.
  return code === null ? INTERRUPTED : `FFmpeg 合成失败（退出码 ${code}）`
}

const MISSING_PROGRAM = `项目内 FFmpeg 资源缺失或不可执行，${REINSTALL_HINT}禁止使用本机 ffmpeg。`
const TOO_MANY_FILES = '同时打开的文件过多，请稍后重试'
const COMMAND_TOO_LONG = '合成指令过长（素材或字幕太多）超出系统限制，请减少分镜/字幕后重试'
const START_FAILURES: Record<string, string> = {
  ENOENT: MISSING_PROGRAM,
  ENOEXEC: MISSING_PROGRAM,
  EACCES: MISSING_PROGRAM,
  ENAMETOOLONG: COMMAND_TOO_LONG,
  E2BIG: COMMAND_TOO_LONG,
  ENOSPC: DISK_FULL,
  EMFILE: TOO_MANY_FILES,
  ENFILE: TOO_MANY_FILES,
}

/** Why a program could not be started, in the user's words; an unknown failure stays as it is. */
export function describeSpawnError(error: Error): Error {
  const text = START_FAILURES[(error as NodeJS.ErrnoException).code ?? '']
  return text ? new Error(text, { cause: error }) : error
}
