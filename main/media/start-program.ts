import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process'

const running = new Set<ChildProcess>()
process.on('exit', () => {
  for (const child of running) child.kill('SIGKILL')
})

/** A program must not outlive the application that wanted its work. */
export function endWithApplication(child: ChildProcess): ChildProcess {
  running.add(child)
  child.once('error', () => running.delete(child))
  child.once('exit', () => running.delete(child))
  return child
}

/** Throws when the arguments are too long. */
export const startProgram = (executable: string, args: readonly string[], stdio: SpawnOptions['stdio']): ChildProcess =>
  endWithApplication(spawn(executable, args, { windowsHide: true, stdio }))
