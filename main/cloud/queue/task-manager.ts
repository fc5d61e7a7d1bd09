import { randomUUID } from 'node:crypto'
import { CANCELLED, isCancellation } from '../../../common/errors'
import type { BackgroundTask } from '../../../common/records/cloud'
import type { TaskChanges } from '../../../common/task-changes'
import { reasonOf } from '../../core/failures'

export interface Run {
  report(percent: number, label: string): void
  isCancelled(): boolean
}
export interface NewTask extends Pick<BackgroundTask, 'kind' | 'title' | 'meta'> {
  /** Answers what the task's `meta` gains by its success. */
  work(run: Run): Promise<Partial<BackgroundTask['meta']>>
}
interface Job {
  task: BackgroundTask
  work: NewTask['work']
  cancelled: boolean
}

const TELL_EVERY_MS = 100

const copyOf = (task: BackgroundTask): BackgroundTask => ({ ...task, meta: { ...task.meta } })

const isActive = ({ status }: BackgroundTask) => status === 'queued' || status === 'running'

/**
 * Runs tasks one at a time, in the order queued, and tells what changed, several changes at once when there are many.
 * Nothing survives a restart.
 */
export class TaskManager {
  #jobs: Job[] = []
  readonly #onChange: (changes: TaskChanges) => void
  #working = false
  readonly #changed = new Set<BackgroundTask>()
  /** Tasks came or went since the last report. */
  #isNewOrder = false
  #toldAt = Number.NEGATIVE_INFINITY
  #timer: NodeJS.Timeout | undefined

  constructor(onChange: (changes: TaskChanges) => void) {
    this.#onChange = onChange
  }

  /** Copies, newest first. */
  list(): BackgroundTask[] {
    return this.#jobs.map(({ task }) => copyOf(task)).reverse()
  }

  /** Answers the tasks' ids in the order given. */
  add(tasks: NewTask[]): string[] {
    const jobs = tasks.map(({ work, ...fields }): Job => {
      const state = { status: 'queued', percent: 0, stepLabel: '排队中…', createdAt: Date.now() } as const
      return { task: { id: randomUUID(), business: 'cloud-material', ...fields, ...state }, work, cancelled: false }
    })
    this.#jobs.push(...jobs)
    if (jobs.length)
      this.#tell(
        jobs.map(({ task }) => task),
        true,
      )
    void this.#workThrough()
    return jobs.map(({ task }) => task.id)
  }

  /** A running task ends at its work's next step. */
  cancel(id: string): void {
    const job = this.#jobs.find(({ task }) => task.id === id)
    if (job?.task.status === 'running') job.cancelled = true
    if (job?.task.status === 'queued') this.#change(job, { status: 'cancelled', stepLabel: CANCELLED })
  }

  /** Ends what runs and forgets everything. */
  clear(): void {
    if (!this.#jobs.length) return
    for (const job of this.#jobs) job.cancelled = true
    this.#jobs = []
    this.#changed.clear()
    this.#tell([], true)
  }

  dismiss(id: string): void {
    this.#dismiss((task) => task.id === id)
  }
  dismissFinished(): void {
    this.#dismiss(() => true)
  }
  #dismiss(chosen: (task: BackgroundTask) => boolean): void {
    const tasks = this.#jobs
      .map(({ task }) => task)
      .filter((task) => !isActive(task) && !task.dismissed && chosen(task))
    for (const task of tasks) task.dismissed = true
    if (tasks.length) this.#tell(tasks)
  }

  async #workThrough(): Promise<void> {
    if (this.#working) return
    this.#working = true
    for (let job = this.#next(); job; job = this.#next()) await this.#run(job)
    this.#working = false
  }
  #next(): Job | undefined {
    return this.#jobs.find(({ task }) => task.status === 'queued')
  }

  async #run(job: Job): Promise<void> {
    this.#change(job, { status: 'running', percent: 1, stepLabel: '处理中…' })
    try {
      const gained = await job.work({
        report: (percent, stepLabel) => this.#change(job, { percent: Math.max(1, Math.floor(percent)), stepLabel }),
        isCancelled: () => job.cancelled,
      })
      const meta = { ...job.task.meta, ...gained }
      if (job.cancelled) this.#change(job, { status: 'cancelled', stepLabel: CANCELLED, meta })
      else this.#change(job, { status: 'success', percent: 100, stepLabel: '完成', meta })
    } catch (failure) {
      const error = reasonOf(failure)
      if (job.cancelled && isCancellation(failure)) this.#change(job, { status: 'cancelled', stepLabel: error })
      else this.#change(job, { status: 'error', stepLabel: error, error })
    }
  }

  #change({ task }: Job, changes: Partial<BackgroundTask>): void {
    const fields = Object.entries(changes) as [keyof BackgroundTask, unknown][]
    if (fields.every(([key, value]) => task[key] === value)) return
    Object.assign(task, changes)
    if (this.#jobs.some((job) => job.task === task)) this.#tell([task])
  }

  #tell(tasks: BackgroundTask[], isNewOrder = false): void {
    for (const task of tasks) this.#changed.add(task)
    this.#isNewOrder ||= isNewOrder
    const wait = this.#toldAt + TELL_EVERY_MS - performance.now()
    if (wait <= 0) this.#tellNow()
    else this.#timer ??= setTimeout(() => this.#tellNow(), wait)
  }
  #tellNow(): void {
    clearTimeout(this.#timer)
    this.#timer = undefined
    this.#toldAt = performance.now()
    const ids = this.#isNewOrder ? this.#jobs.map(({ task }) => task.id).reverse() : undefined
    const tasks = [...this.#changed].map(copyOf)
    this.#changed.clear()
    this.#isNewOrder = false
    this.#onChange({ tasks, ids })
  }
}
