import { writeAppLog } from './app-log'

const MAX_FFMPEG_ARG_CHARS = 2000
const LONG_ARG_CHARS = 400
const LONG_ARG_SHOWN = 200

export interface FfmpegRun {
  cmd: 'ffmpeg' | 'ffprobe'
  executable: string
  args: readonly string[]
}
export interface FfmpegRunResult {
  /** Null when the program did not start or was killed. */
  code: number | null
  error?: string
  /** Standard error, already prepared for the log. */
  stderr?: string
  hasIssues?: boolean
}

/** Records the start of a run; `finish` is called once, and records only runs with issues. */
export function beginFfmpegLog({ cmd, executable, args }: FfmpegRun) {
  const started = performance.now()
  writeAppLog({ kind: 'ffmpeg', event: 'start', cmd, executable, args: truncateFfmpegArgs(args) })
  return {
    finish({ code, error, stderr, hasIssues }: FfmpegRunResult): void {
      if (!hasIssues && !code && !error) return
      const ms = Math.round(performance.now() - started)
      writeAppLog({ kind: 'ffmpeg', event: 'exit', cmd, code, ms, error, stderr })
    },
  }
}

export function truncateFfmpegArgs(args: readonly string[]): string[] {
  const kept: string[] = []
  let count = 0
  for (const arg of args) {
    if (count >= MAX_FFMPEG_ARG_CHARS) return [...kept, `…+${args.length - kept.length} more`]
    const shown = arg.length > LONG_ARG_CHARS ? `${arg.slice(0, LONG_ARG_SHOWN)}…(${arg.length} chars)` : arg
    kept.push(shown)
    count += shown.length
  }
  return kept
}
