// One long FFmpeg run: reports how far it is, and is ended when it hangs.
import { CANCELLED } from '../../../common/errors'
import { beginFfmpegLog } from '../../core/ffmpeg-log'
import { resolveFfmpegExecutable } from '../ffmpeg-path'
import {
  describeSpawnError,
  FfmpegExecutionError,
  ffmpegStderrHasIssues,
  formatFfmpegStderrForLog,
  hasLostOutput,
  summarizeFfmpegFailure,
} from '../ffmpeg-stderr'
import { startProgram } from '../start-program'
import { byLine, encodedFrames, progressSeconds } from './ffmpeg-progress'

const RENDER_TIMEOUT_MS = 20 * 60 * 1000
const GENERAL_ARGS = ['-hide_banner', '-nostdin', '-y', '-threads', '0']
/** A run that gets no further is looked at so often before it is ended: a machine that slept in between gets its time. */
const LOOKS = 12

type Ending = 'timeout' | 'standstill' | 'cancelled'
export interface RenderRun {
  /** Null when a signal ended the program. */
  code: number | null
  stderr: string
  /** The last frame that was encoded, of the first picture that is written. */
  frames: number
  /** Why the program was ended from outside. */
  ended?: Ending
}

export interface RunOptions {
  /** False for work on sounds alone. */
  hasPictures?: boolean
  timeoutMs?: number
  /** How long a run may report the same position; absent for runs that report none. */
  standstillMs?: number
  signal?: AbortSignal
  onFrames?: (frames: number) => void
}

/** Runs to the end or a limit; rejects only when the program can't be started. `describeFailure` decides what the log calls a failure. */
export async function runWatched(
  args: readonly string[],
  options: RunOptions,
  describeFailure: (run: RenderRun) => string | undefined,
): Promise<RenderRun> {
  const executable = resolveFfmpegExecutable()
  const allArgs = [...GENERAL_ARGS, ...args]
  const log = beginFfmpegLog({ cmd: 'ffmpeg', executable, args: allArgs })
  try {
    const run = await watch(executable, allArgs, options)
    const error = describeFailure(run)
    const hasIssues = error !== undefined || ffmpegStderrHasIssues(run.stderr)
    const stderr = (hasIssues && formatFfmpegStderrForLog(run.stderr)) || undefined
    log.finish({ code: run.ended ? null : run.code, hasIssues, error, stderr })
    return run
  } catch (failure) {
    const error = describeSpawnError(failure as Error)
    log.finish({ code: null, hasIssues: true, error: error.message })
    throw error
  }
}

async function watch(
  executable: string,
  args: string[],
  { timeoutMs = RENDER_TIMEOUT_MS, standstillMs, signal, onFrames, hasPictures }: RunOptions,
): Promise<RenderRun> {
  const run: RenderRun = { code: null, stderr: '', frames: 0 }
  let seconds = 0
  const onLine = byLine((line) => {
    run.stderr += `${line}\n`
    seconds = progressSeconds(line) ?? seconds
    const frames = encodedFrames(line)
    if (frames === undefined || frames === run.frames) return
    run.frames = frames
    onFrames?.(frames)
  })
  const program = startProgram(executable, args, { onStderr: onLine, hasPictures })
  const end = (ended: Ending) => {
    run.ended ??= ended
    program.kill()
  }

  const timers = [setTimeout(() => end('timeout'), timeoutMs)]
  if (standstillMs) {
    let seen = ''
    let looks = 0
    const look = () => {
      const position = `${run.frames} ${seconds}`
      looks = position === seen ? looks + 1 : 0
      seen = position
      if (looks >= LOOKS) end('standstill')
    }
    timers.push(setInterval(look, standstillMs / LOOKS))
  }
  const cancel = () => end('cancelled')
  signal?.addEventListener('abort', cancel, { once: true })
  try {
    const code = await program.ended
    // A last line need not be ended.
    onLine('\n')
    return { ...run, code }
  } finally {
    timers.forEach(clearTimeout)
    signal?.removeEventListener('abort', cancel)
  }
}

const TEXTS: Record<Ending, string> = {
  timeout: 'FFmpeg 合成超时（20 分钟）',
  standstill: 'FFmpeg 合成停滞，已自动结束，请重试',
  cancelled: CANCELLED,
}

const failureOf = ({ code, stderr, ended }: RenderRun): string | undefined => {
  if (ended) return TEXTS[ended]
  return code === 0 && !hasLostOutput(stderr) ? undefined : summarizeFfmpegFailure(stderr, code)
}

/** Answers how many frames were encoded. */
export async function runFfmpeg(args: readonly string[], options: RunOptions = {}): Promise<number> {
  options.signal?.throwIfAborted()
  const run = await runWatched(['-progress', 'pipe:2', ...args], options, failureOf)
  const failure = failureOf(run)
  if (failure) throw run.ended ? new Error(failure) : new FfmpegExecutionError(failure, run.stderr)
  return run.frames
}
