/** Which remix tasks have a timeline, as far as this run of the application knows. Never stored. */
export class TimelineTasks {
  readonly #touched = new Set<number>()
  readonly #answers = new Map<number, boolean>()

  readonly isMixTouched = (taskId?: number | null): boolean => !!taskId && this.#touched.has(taskId)
  readonly markMixTouched = (taskId?: number | null): void => {
    if (taskId && taskId > 0) this.#touched.add(taskId)
  }

  /** A task that can't be read counts as one without, until it is asked about again. */
  async hasTimeline(taskId: number): Promise<boolean> {
    if (this.#touched.has(taskId)) return true
    const known = this.#answers.get(taskId)
    if (known !== undefined) return known
    try {
      const { hasEditJson = false } = await window.remix.getTask(taskId, { includeJson: false })
      this.#answers.set(taskId, hasEditJson)
      return hasEditJson
    } catch {
      return false
    }
  }
}
