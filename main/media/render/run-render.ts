// One long FFmpeg run: reports how far it is, and is ended when it hangs.
import { createInterface } from 'node:readline'
import { clamp } from '../../../common/numbers'
import { beginFfmpegLog } from '../../core/ffmpeg-log'
import { resolveFfmpegExecutable } from '../ffmpeg-path'
import {
  describeSpawnError,
  FfmpegExecutionError,
  ffmpegStderrHasIssues,
  formatFfmpegStderrForLog,
  summarizeFfmpegFailure,
} from '../ffmpeg-stderr'
import { startProgram } from '../start-program'
import { progressSeconds } from './ffmpeg-progress'

const RENDER_TIMEOUT_MS = 20 * 60 * 1000
const GENERAL_ARGS = ['-hide_banner', '-nostdin', '-y', '-threads', '0']

export interface RenderRun {
  /** Null when a signal ended the program. */
  code: number | null
  stderr: string
  timedOut: boolean
}

/** Runs to the end or the time limit; rejects only when the program can't be started. `hasFailed` decides what the log calls a failure. */
export async function runWatched(
  args: readonly string[],
  timeoutMs: number,
  describeFailure: (run: RenderRun) => string | undefined,
  onLine: (line: string) => void = () => {},
): Promise<RenderRun> {
  const executable = resolveFfmpegExecutable()
  const allArgs = [...GENERAL_ARGS, ...args]
  const log = beginFfmpegLog({ cmd: 'ffmpeg', executable, args: allArgs })
  try {
    const run = await watch(executable, allArgs, timeoutMs, onLine)
    const error = describeFailure(run)
    const hasIssues = error !== undefined || ffmpegStderrHasIssues(run.stderr)
    const stderr = (hasIssues && formatFfmpegStderrForLog(run.stderr)) || undefined
    log.finish({ code: run.timedOut ? null : run.code, hasIssues, error, stderr })
    return run
  } catch (failure) {
    const error = describeSpawnError(failure as Error)
    log.finish({ code: null, hasIssues: true, error: error.message })
    throw error
  }
}

function watch(executable: string, args: string[], timeoutMs: number, onLine: (line: string) => void) {
  return new Promise<RenderRun>((resolve, reject) => {
    // Throws by itself when the arguments are too long, and the promise turns that into a rejection.
    const child = startProgram(executable, args, ['ignore', 'ignore', 'pipe'])
    let stderr = ''
    let timedOut = false
    if (child.stderr)
      createInterface({ input: child.stderr }).on('line', (line) => {
        stderr += `${line}\n`
        onLine(line)
      })
    const timer = setTimeout(() => {
      timedOut = true
      child.kill('SIGKILL')
    }, timeoutMs)
    child.once('error', (error) => {
      clearTimeout(timer)
      reject(error)
    })
    child.once('close', (code) => {
      clearTimeout(timer)
      resolve({ code, stderr, timedOut })
    })
  })
}

const failureOf = ({ code, stderr, timedOut }: RenderRun): string | undefined => {
  if (timedOut) return 'FFmpeg 合成超时（20 分钟）'
  return code === 0 ? undefined : summarizeFfmpegFailure(stderr, code)
}

/** `onProgress` is given the encoded position, from 0 to the expected duration. */
export async function runFfmpeg(
  args: readonly string[],
  duration: number,
  onProgress: (seconds: number) => void,
): Promise<void> {
  const run = await runWatched(args, RENDER_TIMEOUT_MS, failureOf, (line) => {
    const seconds = progressSeconds(line)
    if (seconds !== undefined) onProgress(clamp(seconds, 0, duration))
  })
  const failure = failureOf(run)
  if (failure) throw run.timedOut ? new Error(failure) : new FfmpegExecutionError(failure, run.stderr)
}
