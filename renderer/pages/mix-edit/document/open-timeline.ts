import type { MixProject } from '../../../../common/records/mix-project'
import { clearEditTrackClips } from '../../../model/document/clone'
import type { Draft } from '../../../workbench/saving/draft'

let count = 0

/** A project that was handed to the timeline editor. Only what that editor makes of it is ever saved. */
export class OpenTimeline {
  /** Tells it from every other hand-over, also of the same task. */
  readonly number = ++count
  readonly project: MixProject
  #latest: MixProject
  #shown?: MixProject

  constructor(readonly draft: Draft<MixProject>) {
    this.#latest = draft.latest as MixProject
    this.project = clearEditTrackClips(this.#latest)
  }

  /** The editor shows this project now. Its first one is what it was given, tidied, and no change. */
  take(project: MixProject): void {
    this.#shown ??= project
    if (project === this.#shown) return
    this.#shown = project
    this.#latest = project
    this.draft.edit(project)
  }

  /** Another page has changed the same task. */
  get isOvertaken(): boolean {
    return this.draft.latest !== this.#latest
  }
}
