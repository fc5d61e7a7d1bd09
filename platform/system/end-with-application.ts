import { type ChildProcess, spawn } from 'node:child_process'
import type { Writable } from 'node:stream'

const running = new Set<ChildProcess>()
process.on('exit', () => {
  for (const child of running) child.kill('SIGKILL')
})

/** Reads lines, each of which names all programs that run, and ends those of the last one when no more can come. */
const GUARD = `
let lines = ''
process.stdin.setEncoding('utf8').on('data', (text) => {
  lines = (lines + text).split('\\n').slice(-2).join('\\n')
})
process.stdin.on('end', () => {
  for (const id of lines.split('\\n')[0].split(' ').filter(Boolean))
    try {
      process.kill(Number(id), 'SIGKILL')
    } catch {}
})`

let guard: Writable | undefined

/** Nothing here hears of it when this process is killed; another one does, since then its input ends. */
function startGuard(): Writable {
  const env = { ...process.env, NODE_OPTIONS: '' }
  const program = spawn(process.execPath, ['-e', GUARD], {
    stdio: ['pipe', 'ignore', 'ignore'],
    env,
    // What a terminal sends to the application must not reach it.
    detached: true,
    windowsHide: true,
  })
  program.on('error', () => undefined)
  program.unref()
  const input = program.stdin as Writable & { unref(): void }
  input.on('error', () => undefined)
  input.unref()
  return input
}

function tellGuard(): void {
  guard ??= startGuard()
  guard.write(`${[...running].map(({ pid }) => pid ?? '').join(' ')}\n`)
}

/** A program must not outlive the application that wanted its work, nor a dialog stay on the screen. */
export function endWithApplication(child: ChildProcess): ChildProcess {
  const forget = () => {
    if (running.delete(child)) tellGuard()
  }
  running.add(child)
  tellGuard()
  child.once('error', forget)
  child.once('exit', forget)
  return child
}
