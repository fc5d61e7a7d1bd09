import { execFile } from 'node:child_process'
import { promisify } from 'node:util'

const MOST_OUTPUT = 10 * 1024 * 1024
const execute = promisify(execFile)

/** Runs a program without a shell. Rejects with its reason, also when it takes or writes too much. */
export const runFile = (
  command: string,
  args: string[],
  timeoutMs: number,
): Promise<{ stdout: string; stderr: string }> =>
  execute(command, args, { encoding: 'utf8', timeout: timeoutMs, maxBuffer: MOST_OUTPUT, windowsHide: true })
