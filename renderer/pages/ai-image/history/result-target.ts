import type { ImageGenTask } from '../../../../common/records/image-gen'

/** One picture of a task. */
export interface ResultTarget {
  task: ImageGenTask
  index: number
}
