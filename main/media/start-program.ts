import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process'

const running = new Set<ChildProcess>()
process.on('exit', () => {
  for (const child of running) child.kill('SIGKILL')
})

/** Starts a program that must not outlive the application. Throws when the arguments are too long. */
export function startProgram(executable: string, args: readonly string[], stdio: SpawnOptions['stdio']): ChildProcess {
  const child = spawn(executable, args, { windowsHide: true, stdio })
  running.add(child)
  child.once('error', () => running.delete(child))
  child.once('exit', () => running.delete(child))
  return child
}
