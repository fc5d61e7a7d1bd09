// What ends tests that hang, and how long everybody waits before that.
import { availableParallelism, loadavg } from 'node:os'
import path from 'node:path'
import { Worker } from 'node:worker_threads'
import type { Plugin } from 'vite'
import type { RunnerTask } from 'vitest'
import {
  ForksPoolWorker,
  type PoolOptions,
  type PoolRunnerInitializer,
  type PoolWorker,
  ThreadsPoolWorker,
  type Vitest,
  type WorkerRequest,
} from 'vitest/node'

/** What a quiet machine needs for the job, on all its cores at once. */
const QUIET_MS = 170
const JOB = `
const begun = performance.now()
let sum = 0
for (let round = 0; round < 2e7; round++) sum = (sum * 31 + round) | 0
require('node:worker_threads').parentPort.postMessage(performance.now() - begun + (sum & 0))
`
const MEASURES = 3

const timeOfJob = () =>
  new Promise<number>((resolve, reject) => {
    new Worker(JOB, { eval: true }).once('message', resolve).once('error', reject)
  })

/** How many times as long as on a quiet machine things take on this one just now; once at least. */
async function measurePace(): Promise<number> {
  const cores = availableParallelism()
  const times: number[] = []
  for (let measure = 0; measure < MEASURES; measure++)
    times.push(...(await Promise.all(Array.from({ length: cores }, timeOfJob))))
  // One core that is busy for a moment slows nothing down.
  const usual = times.toSorted((one, other) => one - other)[Math.floor(times.length / 2)] ?? 0
  // Other work may pause in this very moment. An earlier run of tests alone leaves a load of up to three for each core.
  const lately = loadavg()[0] ?? 0
  return Math.max(1, usual / QUIET_MS, lately / cores / 3)
}

const pace = await measurePace()
const limit = (quietMs: number, mostMs: number) => Math.round(Math.min(quietMs * pace, mostMs))

export const TEST_MS = limit(150_000, 900_000)
export const HOOK_MS = limit(150_000, 300_000)
/** For whatever a test waits for. It is over before the test's own time, since it says what did not come. */
export const PATIENCE_MS = limit(75_000, 120_000)
/** Tests and hooks are silent until they end. */
const SILENCE_MS = Math.max(TEST_MS, HOOK_MS) + 5000

const hasEnded = ({ result }: RunnerTask): boolean => result?.state === 'pass' || result?.state === 'fail'
const withAllBelow = (task: RunnerTask): RunnerTask[] => [
  task,
  ...('tasks' in task ? task.tasks : []).flatMap(withAllBelow),
]

/** What a process has done in its last moment is not known here, so that a test behind the named one may be meant. */
function tellOpen({ state }: Vitest, files: string[]): string {
  const tests = state.getFiles(files).flatMap(withAllBelow)
  const open = tests.find((task) => task.type === 'test' && task.mode === 'run' && !hasEnded(task))
  const place = open ? `in "${open.name}" or behind it` : 'while it is loaded'
  return `${files.map((file) => path.relative('', file)).join(', ')} hangs ${place}`
}

type Listener = (value: unknown) => void

/**
 * Processes or threads that are ended from outside once they have been silent for too long: a loop without an end stops
 * the clock that would end its test from within, and modules that never finish loading have none.
 */
export function watched(kind: 'forks' | 'threads'): PoolRunnerInitializer {
  const name = `watched ${kind}`
  return {
    name,
    createPoolWorker(options: PoolOptions): PoolWorker {
      const worker = kind === 'forks' ? new ForksPoolWorker(options) : new ThreadsPoolWorker(options)
      let files: string[] = []
      let fail: Listener = () => undefined
      let timer: NodeJS.Timeout | undefined
      const listen = () => {
        clearTimeout(timer)
        timer = setTimeout(() => fail(new Error(tellOpen(options.project.vitest, files))), SILENCE_MS)
      }
      return {
        name,
        cacheFs: kind === 'forks',
        start: () => worker.start(),
        stop() {
          clearTimeout(timer)
          return worker.stop()
        },
        on(event, callback) {
          if (event === 'error') fail = callback
          worker.on(event, callback)
        },
        off: (event, callback) => worker.off(event, callback),
        send(message: WorkerRequest) {
          if (message.type === 'run') {
            files = message.context.files.map(({ filepath }) => filepath)
            listen()
          }
          worker.send(message)
        },
        deserialize(message) {
          listen()
          if ((message as { type?: string }).type === 'testfileFinished') clearTimeout(timer)
          return worker.deserialize(message)
        },
      }
    },
  }
}

/** Pages have the same troubles. They can't be ended one by one: their browser goes once nothing else runs in it. */
export const watchPages = (): Plugin => ({
  name: 'watch-pages',
  configureVitest({ vitest }) {
    let [ended, heardAt] = [0, 0]
    const look = () => {
      const files = vitest.state.getFiles().filter(({ pool }) => pool === 'browser')
      const open = files.filter((file) => !hasEnded(file))
      const now = files.flatMap(withAllBelow).filter(hasEnded).length
      if (!open.length || now !== ended) [ended, heardAt] = [now, performance.now()]
      if (performance.now() - heardAt < SILENCE_MS) return
      clearInterval(timer)
      for (const { filepath } of open) vitest.state.catchError(new Error(tellOpen(vitest, [filepath])), 'Hanging page')
      for (const { browser } of vitest.projects) void browser?.provider.close()
    }
    const timer = setInterval(look, 1000).unref()
  },
})
