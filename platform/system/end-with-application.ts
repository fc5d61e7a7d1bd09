import type { ChildProcess } from 'node:child_process'

const running = new Set<ChildProcess>()
process.on('exit', () => {
  for (const child of running) child.kill('SIGKILL')
})

/** A program must not outlive the application that wanted its work, nor a dialog stay on the screen. */
export function endWithApplication(child: ChildProcess): ChildProcess {
  running.add(child)
  child.once('error', () => running.delete(child))
  child.once('exit', () => running.delete(child))
  return child
}
